#pragma once

// Forward declarations of the classes for canvases, for headers that only refer to them.
namespace engine {

class Button;
class Canvas;
class CanvasGroup;
class Graphic;
class Image;
class InputField;
class RawImage;
class Rect;
class ScrollView;
class Scrollbar;
class Selectable;
class Slider;
class Text;
class Toggle;
class ToggleGroup;

}  // namespace engine
