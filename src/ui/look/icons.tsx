import {
  ArrowDownToLine,
  ArrowLeft,
  Calendar,
  Camera,
  ChevronDown,
  Clipboard,
  Columns3,
  GripVertical,
  Info,
  type LucideIcon,
  type LucideProps,
  MapPin,
  Mic,
  Pencil,
  Plus,
  Replace,
  Search,
  Settings,
  SquareArrowOutUpRight,
  Timer,
  Trash2,
  X,
} from 'lucide-react'
import type { ComponentProps } from 'react'

interface IconProps extends LucideProps {
  /** Read by screen readers. Without it the icon is decorative. */
  title?: string
  titleId?: string
}

/** Icons with the same meaning on every screen. Import icons that only one screen needs directly from the library. */
export const ChevronDownIcon = icon(ChevronDown, { width: undefined, height: undefined })
export const ColumnsIcon = icon(Columns3, { color: 'var(--iconColor, currentColor)' })
export const ConvertIcon = icon(Replace, { color: 'var(--iconColor, currentColor)' })
export const DownloadIcon = icon(ArrowDownToLine)
export const DragHandleIcon = icon(GripVertical, { size: 15 })
export const EditIcon = icon(Pencil)
export const InfoIcon = icon(Info)
export const OpenInNewIcon = icon(SquareArrowOutUpRight, { size: 18, color: 'var(--link)' })
export const AddIcon = icon(Plus)
export const ArrowBackIcon = icon(ArrowLeft, { color: 'var(--ink-faint)' })
export const CalendarIcon = icon(Calendar, { color: 'var(--ink-faint)' })
export const CloseIcon = icon(X, { color: 'var(--iconColor, currentColor)' })
export const DeleteIcon = icon(Trash2)
export const SearchIcon = icon(Search, { size: 18, color: 'var(--ink-faint)' })
export const SettingsIcon = icon(Settings, { color: 'var(--iconColor, currentColor)' })
export const TimerIcon = icon(Timer)
export const PermissionCameraIcon = icon(Camera)
export const PermissionClipboardIcon = icon(Clipboard, { width: 18, height: 22, color: 'var(--ink-faint)' })
export const PermissionLocationIcon = icon(MapPin, { color: 'var(--ink-faint)' })
export const PermissionMicrophoneIcon = icon(Mic, { color: 'var(--ink-faint)' })

export const PermissionNotificationsIcon = drawing({
  width: 24,
  height: 24,
  color: 'var(--ink-faint)',
  paths: [
    'M10.268 21a2 2 0 0 0 3.464 0',
    'M3.262 15.326A1 1 0 0 0 4 17h16a1 1 0 0 0 .74-1.673C19.41 13.956 18 12.499 18 8A6 6 0 0 0 6 8c0 4.499-1.411 5.956-2.738 7.326',
    'M12 6v4',
    'M12 13h.01',
  ],
})

/** A letter T beside a sum sign. */
export const TitleTotalIcon = drawing({
  width: 24,
  height: 24,
  paths: ['M3 8V6h9v2', 'M7.500 6v12', 'M6 18h3', 'M21 11V9h-6l3.500 4.500L15 18h6v-2'],
})
/** A plus sign with an arrow to the side of the row on which it adds another. */
export const AddAboveIcon = drawing({
  width: 24,
  height: 24,
  paths: ['M6 15h12', 'M12 9v12', 'm9.500 5.500 2.500-2.500 2.500 2.500z'],
})
export const AddBelowIcon = drawing({
  width: 24,
  height: 24,
  paths: ['M6 9h12', 'M12 3v12', 'm9.500 18.500 2.500 2.500 2.500-2.500z'],
})

/** High priority. Only three pixels wide, so that it fits before a text. */
export function ExclamationIcon({
  title,
  titleId,
  ...svg
}: ComponentProps<'svg'> & { title?: string; titleId?: string }) {
  return (
    <svg width="3" height="14" viewBox="0 0 3 14" fill="#e14e2e" {...named(title, titleId)} {...svg}>
      {title && <title id={titleId}>{title}</title>}
      <path d="M0 0h3v9H0zM0 11h3v3H0z" />
    </svg>
  )
}

/** An online meeting: two people and the letter of the service. */
export function TeamsMeetingIcon({
  title,
  titleId,
  ...svg
}: ComponentProps<'svg'> & { title?: string; titleId?: string }) {
  return (
    <svg width="24" height="24" viewBox="0 0 24 24" {...named(title, titleId)} {...svg}>
      {title && <title id={titleId}>{title}</title>}
      <circle cx="19.2" cy="7" r="2.1" fill="#5059c9" />
      <path d="M16.5 10h5.4c.6 0 1.1.5 1.1 1.1v4.4a3.6 3.6 0 0 1-6.5 2.1z" fill="#5059c9" />
      <circle cx="13.3" cy="5.4" r="3" fill="#7b83eb" />
      <path d="M8.5 10h8.4c.6 0 1.1.5 1.1 1.1v5.4a5.3 5.3 0 0 1-10.6 0v-5.4c0-.6.5-1.1 1.1-1.1z" fill="#7b83eb" />
      <path d="M7.4 10h5.1v7.4H7.5z" fill="#000" opacity=".15" />
      <rect x="1" y="7" width="10.6" height="10.6" rx="1" fill="#4b53bc" />
      <path d="M3.7 9.6h5.2v1.3H7v4.5H5.600V10.900H3.700z" fill="#fff" />
    </svg>
  )
}

interface Drawing extends ComponentProps<'svg'> {
  paths: string[]
}

/** Creates an icon in the style of the library, which lacks it. */
export function drawing({ paths, ...defaults }: Drawing) {
  return function Icon({ title, titleId, size, ...props }: IconProps) {
    return (
      <svg
        viewBox="0 0 24 24"
        fill="none"
        stroke="currentColor"
        strokeWidth={1.75}
        strokeLinecap="round"
        strokeLinejoin="round"
        {...defaults}
        {...(size && { width: size, height: size })}
        {...named(title, titleId)}
        {...props}
      >
        {title && <title id={titleId}>{title}</title>}
        {paths.map((path) => (
          <path key={path} d={path} />
        ))}
      </svg>
    )
  }
}

function icon(Drawing: LucideIcon, defaults: LucideProps = {}) {
  return function Icon({ title, titleId, ...props }: IconProps) {
    return (
      <Drawing strokeWidth={1.75} {...defaults} {...named(title, titleId)} {...props}>
        {title && <title id={titleId}>{title}</title>}
      </Drawing>
    )
  }
}

function named(title?: string, titleId?: string) {
  return title
    ? ({ role: 'img', 'aria-hidden': undefined, 'aria-labelledby': titleId } as const)
    : { 'aria-hidden': true }
}
