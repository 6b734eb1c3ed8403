import { Copy, Group, ListFilter, type LucideProps, Phone, Share2 } from 'lucide-react'
import type { ComponentType, MouseEvent } from 'react'
import type { TextKey, t as translate } from '../../i18n/texts.ts'
import { AddIcon, ColumnsIcon, ConvertIcon, DeleteIcon, DownloadIcon, EditIcon, OpenInNewIcon } from '../look/icons.tsx'

/** An action of the user. Toolbars, menus and previews each render it in their own way. */
export interface Action {
  title: string
  IconComponent: ComponentType<LucideProps>
  onClick?: (event: MouseEvent<HTMLElement>) => void
  href?: string
  disabled?: boolean
  disableReason?: string
}

/** An action whose label and icon follow from its name. */
export type UnnamedAction = Omit<Action, 'title' | 'IconComponent'>

interface Look extends Pick<Action, 'IconComponent'> {
  title: TextKey
}

/** The label and icon of each action on records and lists, the same on every screen. */
export const actionLooks = {
  add: { title: 'MASK.ADD_TO', IconComponent: AddIcon },
  edit: { title: 'MASK.EDIT', IconComponent: EditIcon },
  call: { title: 'FILE_CONTACTS.CALL', IconComponent: Phone },
  open: { title: 'MASK.OPEN_IN_NEW_TAB', IconComponent: OpenInNewIcon },
  remove: { title: 'MASK.REMOVE', IconComponent: DeleteIcon },
  download: { title: 'INPUTS.DOWNLOAD', IconComponent: DownloadIcon },
  share: { title: 'INPUTS.SHARE', IconComponent: Share2 },
  convert: { title: 'MASK.CONVERT', IconComponent: ConvertIcon },
  clone: { title: 'MASK.DUPLICATE', IconComponent: Copy },
  filter: { title: 'COMMON.FILTER', IconComponent: ListFilter },
  group: { title: 'INPUTS.GROUPING', IconComponent: Group },
  columns: { title: 'MASK.COLUMNS', IconComponent: ColumnsIcon },
} satisfies Record<string, Look>

export type ActionName = keyof typeof actionLooks

export const namedAction = (name: ActionName, action: UnnamedAction, t: typeof translate): Action => {
  const { title, IconComponent }: Look = actionLooks[name]
  return { ...action, title: t(title), IconComponent }
}

/** The menu entries of the named actions. Skips those that are not available. */
export const namedActions = (
  actions: Partial<Record<ActionName, UnnamedAction>>,
  names: ActionName[],
  t: typeof translate,
) => names.flatMap((name) => (actions[name] ? namedAction(name, actions[name], t) : []))
