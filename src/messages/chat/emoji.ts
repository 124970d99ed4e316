/** The emoji to choose from, in this order; each has a picture in `public/imgs/emoji`. */
export const EMOJI = [
  ...['😀', '😃', '😄', '😁', '😆', '😅', '🤣', '😂', '🙂', '🙃'],
  ...['😉', '😊', '😇', '😍', '🤩', '😘', '😗', '😚', '😙', '👋'],
  ...['🤚', '🖐️', '✋', '🖖', '👌', '🤞', '🤟'],
]

/** The codes that other clients of the chat send for an emoji. */
export const EXPS: Readonly<Record<string, string>> = {
  '/::)': '🙂',
  '/::~': '😞',
  '/::B': '😍',
  '/::|': '😳',
  '/:8-)': '😎',
  '/::<': '😭',
  '/::$': '😊',
  '/::X': '🤐',
  '/::Z': '😴',
  "/::'(": '😢',
  '/::-|': '😕',
  '/::@': '😡',
  '/::P': '😜',
  '/::D': '😁',
  '/::O': '😲',
  '/::(': '🙁',
  '/::+': '😏',
  '/:--b': '😅',
  '/::Q': '😫',
  '/::T': '🤮',
  '/:,@P': '🤭',
  '/:,@-D': '😄',
  '/::d': '🤔',
  '/:,@o': '😤',
  '/::g': '🤤',
  '/:|-)': '😪',
  '/::!': '😱',
}

/** Picture of an emoji, which looks alike on all phones, even on those without the character. */
export function pictureOf(emoji: string): string {
  return `imgs/emoji/${emoji.codePointAt(0)?.toString(16)}.svg`
}
