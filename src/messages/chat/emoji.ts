/** To choose from, in this order; each has a picture in `public/imgs/emoji`. */
export const EMOJI = [
  ...['😀', '😃', '😄', '😁', '😆', '😅', '🤣', '😂', '🙂', '🙃'],
  ...['😉', '😊', '😇', '😍', '🤩', '😘', '😗', '😚', '😙', '👋'],
  ...['🤚', '🖐️', '✋', '🖖', '👌', '🤞', '🤟'],
]

/** Codes by which other clients of the chat mean a face. */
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

/** The picture looks alike on all phones, also on those that do not know the character. */
export function pictureOf(emoji: string): string {
  return `imgs/emoji/${emoji.codePointAt(0)?.toString(16)}.svg`
}
