import 'vant/es/dialog/style'
import './alert.css'

/** The dialogs with their looks. They come with the client, since questions and failures must open where the line is dead. */
export { closeDialog, showDialog } from 'vant/es/dialog'
