// The build configuration also imports this file, so its import needs a file extension.
import { loginIcons } from './loginIcons.ts'

/* Outlines on a 24 × 24 grid. `KroIcon.vue` draws them. */
const ring = 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18z'
const frame = 'M5 4h14a1 1 0 0 1 1 1v14a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V5a1 1 0 0 1 1-1z'
const clipboard = 'M9 5H6a1 1 0 0 0-1 1v14a1 1 0 0 0 1 1h12a1 1 0 0 0 1-1V6a1 1 0 0 0-1-1h-3M9 3h6v4H9z'
const handset =
  'M6.5 3.5 9 4l1.5 4-2 1.8a13 13 0 0 0 5.7 5.7l1.8-2 4 1.5.5 2.5c0 2-1.5 3-3 3C10 20.5 3.5 14 3.5 6.5c0-1.5 1-3 3-3z'
const photoCamera =
  'M4 7.5h3.5L9 5h6l1.5 2.5H20a1 1 0 0 1 1 1V18a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V8.5a1 1 0 0 1 1-1zM12 9.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7z'

export const icons = {
  ...loginIcons,
  add: 'M12 5v14M5 12h14',
  add_circle_outline: `${ring}M12 8v8M8 12h8`,
  arrow_downward: 'M12 4v16M5 13l7 7 7-7',
  arrow_drop_down: 'M8 10h8l-4 4zM11 11.8h2',
  arrow_right: 'M10 8v8l4-4zM11.8 11v2',
  arrow_upward: 'M12 20V4M5 11l7-7 7 7',
  assessment: `${frame}M8 16v-5M12 16V8M16 16v-3`,
  assignment: `${clipboard}M8.5 12h7M8.5 16h5`,
  assignment_turned_in: `${clipboard}M8.5 14l2.5 2.5 4.5-5`,
  big_screen: 'M4 9V4h5M15 4h5v5M20 15v5h-5M9 20H4v-5',
  build: 'M20 6.5a5 5 0 0 1-6.7 6.2L6.5 19.5a2 2 0 0 1-2.9-2.9L10.3 9.8A5 5 0 0 1 16.5 3.5l-3 3 .7 3 3 .7z',
  cached: 'M4.5 12a7.5 7.5 0 0 1 12.8-5.3L19.5 9M19.5 4.5V9H15M19.5 12a7.5 7.5 0 0 1-12.8 5.3L4.5 15M4.5 19.5V15H9',
  camera: `${ring}M16.2 12 11 21M14.1 15.6H3.8M9.9 15.6 4.7 6.7M7.8 12 13 3M9.9 8.4h10.3M14.1 8.4l5.2 8.9`,
  camera_rear:
    'M7 2.5h10a1 1 0 0 1 1 1v17a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1v-17a1 1 0 0 1 1-1zM12 6a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM10 18h4',
  check: 'M4 12.5l5.5 5.5L20 7',
  check_circle_outline: `${ring}M7.5 12.5l3 3 6-6.5`,
  chevron_left: 'M15 5l-7 7 7 7',
  chevron_right: 'M9 5l7 7-7 7',
  close: loginIcons.clear,
  contacts:
    'M5 5h14a1 1 0 0 1 1 1v12a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V6a1 1 0 0 1 1-1zM7 2h10M7 22h10M12 8a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM8 16c.5-1.3 2-2 4-2s3.5.7 4 2',
  create: 'M4 20l1-4.5L16 4.5 19.5 8l-11 11zM13.5 7l3.5 3.5',
  delete: 'M4 6h16M9 6V3h6v3M6 6l1 15h10l1-15M10 10.5v6M14 10.5v6',
  domain: 'M3.5 20.5h17M5 20.5v-16h8v16M13 9h6v11.5M8 8h2M8 12h2M8 16h2M16 13h.01M16 16.5h.01',
  error_outline: `${ring}M12 7v6M12 16.5h.01`,
  expand_less: 'M5 15l7-7 7 7',
  folder: 'M3 6.5A1.5 1.5 0 0 1 4.5 5H9l2.5 3h8A1.5 1.5 0 0 1 21 9.5v8a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 17.5z',
  highlight_off: `${ring}M8.5 8.5l7 7M15.5 8.5l-7 7`,
  home: 'M3 11l9-8 9 8M5.5 9.5V20h13V9.5M10 20v-6h4v6',
  info: `${ring}M12 11.5v5M12 7.5h.01`,
  local_phone: handset,
  local_see: photoCamera,
  local_shipping:
    'M5 17H2.5V6H14v11H9M14 10h4l3.5 3.5V17H19M14 17h1M7 15.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM17 15.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4z',
  lock: 'M6 10.5h12V20H6zM8.5 10.5V7a3.5 3.5 0 0 1 7 0v3.5M12 14.5v1.5',
  menu: 'M4 6h16M4 12h16M4 18h16',
  message: 'M4 4h16a1 1 0 0 1 1 1v11a1 1 0 0 1-1 1H8l-5 4V5a1 1 0 0 1 1-1zM8 8.5h8M8 12.5h5',
  mood: `${ring}M8 14.5c1 1.4 2.4 2 4 2s3-.6 4-2M9 9.5h.01M15 9.5h.01`,
  near_me: 'M20.5 3.5l-17 7.3 7 2.7 2.7 7z',
  note_add: 'M13.5 3h-7a1 1 0 0 0-1 1v16a1 1 0 0 0 1 1h11a1 1 0 0 0 1-1V8zM13.5 3v5h5M12 11.5v6M9 14.5h6',
  person: 'M12 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM4 20.5c.8-3.7 4-5.5 8-5.5s7.2 1.8 8 5.5z',
  phone: handset,
  photo: `${frame}M4 16.5l4.5-5 4 4.5 3-3 4.5 4.5M15.5 8.5h.01`,
  photo_camera: photoCamera,
  place: 'M12 21.5c-4.5-5-7-8.5-7-12a7 7 0 0 1 14 0c0 3.5-2.5 7-7 12zM12 7a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5z',
  play_arrow: 'M8 5v14l11-7z',
  refresh: 'M19.5 13a7.5 7.5 0 1 1-2-6.2L20 9.5M20 4v5.5h-5.5',
  remove: 'M5 12h14',
  report: 'M8.3 3h7.4L21 8.3v7.4L15.7 21H8.3L3 15.7V8.3zM12 7.5V13M12 16.5h.01',
  search: 'M10.5 4a6.5 6.5 0 1 0 0 13 6.5 6.5 0 0 0 0-13zM15.5 15.5 21 21',
  small_screen: 'M9 4v5H4M20 9h-5V4M15 20v-5h5M4 15h5v5',
  star: 'M12 3.5l2.6 5.4 5.9.8-4.3 4.1 1.1 5.9-5.3-2.9-5.3 2.9 1.1-5.9-4.3-4.1 5.9-.8z',
  subscriptions:
    'M4 10h16a1 1 0 0 1 1 1v9a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1v-9a1 1 0 0 1 1-1zM5 6.5h14M8 3h8M10.5 13.5v4l3.5-2z',
  volume_up: 'M4 9.5v5h3.5L12 19V5L7.5 9.5zM15.5 9a4 4 0 0 1 0 6M18 6a8 8 0 0 1 0 12',
} as const

export type IconName = keyof typeof icons
