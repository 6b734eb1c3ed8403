import {
  ArrowRight,
  ChevronsUpDown,
  Copy,
  CopyPlus,
  CreditCard,
  Group,
  ListFilter,
  LogOut,
  type LucideProps,
  Phone,
  Share2,
} from 'lucide-react'
import type { ComponentType } from 'react'
import type { TextKey, t as translate } from '../../i18n/texts.ts'
import type { MenuEntry } from '../layers/ToolbarMenu.tsx'
import { AddIcon, ColumnsIcon, ConvertIcon, DeleteIcon, DownloadIcon, EditIcon, OpenInNewIcon } from '../look/icons.tsx'

interface Look {
  title: TextKey
  Icon: ComponentType<LucideProps>
}

/** The label and icon of each action on records and lists, the same on every screen. */
export const actionLooks = {
  add: { title: 'MASK.ADD_TO', Icon: AddIcon },
  edit: { title: 'MASK.EDIT', Icon: EditIcon },
  call: { title: 'FILE_CONTACTS.CALL', Icon: Phone },
  open: { title: 'MASK.OPEN_IN_NEW_TAB', Icon: OpenInNewIcon },
  remove: { title: 'MASK.REMOVE', Icon: DeleteIcon },
  download: { title: 'INPUTS.DOWNLOAD', Icon: DownloadIcon },
  share: { title: 'INPUTS.SHARE', Icon: Share2 },
  duplicate: { title: 'MASK.DUPLICATE', Icon: CopyPlus },
  convert: { title: 'MASK.CONVERT', Icon: ConvertIcon },
  go: { title: 'INPUTS.GO', Icon: ArrowRight },
  export: { title: 'MASK.EXPORT', Icon: LogOut },
  clone: { title: 'MASK.DUPLICATE', Icon: Copy },
  openPaymentMask: { title: 'INPUTS.OPEN_PAYMENT_MASK', Icon: CreditCard },
  filter: { title: 'COMMON.FILTER', Icon: ListFilter },
  group: { title: 'INPUTS.GROUPING', Icon: Group },
  unfoldAll: { title: 'INPUTS.UNFOLD_ALL', Icon: ChevronsUpDown },
  columns: { title: 'MASK.COLUMNS', Icon: ColumnsIcon },
} satisfies Record<string, Look>

export type ActionName = keyof typeof actionLooks

type Deed = Omit<MenuEntry, 'label' | 'Icon'>

export const menuEntry = (name: ActionName, deed: Deed, t: typeof translate): MenuEntry => {
  const { title, Icon }: Look = actionLooks[name]
  return { ...deed, label: t(title), Icon }
}

/** The menu entries of the named actions. Skips those that are not available. */
export const menuEntries = (deeds: Partial<Record<ActionName, Deed>>, names: ActionName[], t: typeof translate) =>
  names.flatMap((name) => (deeds[name] ? menuEntry(name, deeds[name], t) : []))
