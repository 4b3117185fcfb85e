#pragma once

// What stands on a canvas, for headers that only refer to it.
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
