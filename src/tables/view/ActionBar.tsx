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
import type { ComponentType, MouseEvent, ReactNode, Ref } from 'react'
import { type TextKey, type t as translate, useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import {
  AddIcon,
  ColumnsIcon,
  ConvertIcon,
  DeleteIcon,
  DownloadIcon,
  EditIcon,
  OpenInNewIcon,
} from '../../ui/icons.tsx'
import css from './ActionBar.module.css'
import { type BoundActions, CustomActionButtons } from './customActions.tsx'
import type { MenuEntry } from './ToolbarMenu.tsx'

interface Kind {
  title?: TextKey
  Icon?: ComponentType<LucideProps>
  /** Changes what is shown, not what is stored: stands at the right end. */
  isView?: boolean
}

/** Everything a bar can hold, in the order in which it stands there. */
const kinds = {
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
  filter: { title: 'COMMON.FILTER', Icon: ListFilter, isView: true },
  group: { title: 'INPUTS.GROUPING', Icon: Group, isView: true },
  search: { isView: true },
  layout: { isView: true },
  unfoldAll: { title: 'INPUTS.UNFOLD_ALL', Icon: ChevronsUpDown, isView: true },
  columns: { title: 'MASK.COLUMNS', Icon: ColumnsIcon, isView: true },
} satisfies Record<string, Kind>

export type ActionKind = keyof typeof kinds
const kindNames = Object.keys(kinds) as ActionKind[]

/** The same actions as a menu shows them: those of the named kinds that can be done now. */
export const menuEntries = (
  items: Partial<Record<ActionKind, ActionBarItem>>,
  kinds: ActionKind[],
  t: typeof translate,
) =>
  kinds.flatMap((kind): MenuEntry[] => {
    const { title, Icon } = lookOf(kind)
    const item = items[kind]
    return item && title && Icon ? [{ ...item, label: t(title), Icon }] : []
  })
const lookOf = (kind: ActionKind): Kind => kinds[kind]

export interface ActionBarItem {
  onClick?: (event: MouseEvent<HTMLElement>) => void
  /** Makes it a link. */
  href?: string
  disabled?: boolean
  disableReason?: string
  dataTestId?: string
  /** For popovers that open at the item. */
  rootRef?: Ref<HTMLDivElement>
  /** Stands behind the button. */
  children?: ReactNode
  /** Stands in place of the button. */
  control?: ReactNode
}

type ActionItems = Partial<Record<ActionKind, ActionBarItem | (() => void)>>

interface Props extends ActionItems {
  /** Counts for every item that does not say otherwise. */
  disabled?: boolean
  hideTooltip?: boolean
  /** Fills its row. */
  takeAvailableSpace?: boolean
  customActions?: BoundActions
  /** Stands at the very end. */
  menu?: ReactNode
  className?: string
}

/** The row of actions above a list or a section of a form. */
export function ActionBar({
  disabled,
  hideTooltip,
  takeAvailableSpace = true,
  customActions = {},
  menu,
  className = '',
  ...items
}: Props) {
  const present = kindNames.filter((kind) => items[kind])
  const draw = (kind: ActionKind) => (
    <ActionBarButton key={kind} kind={kind} item={items[kind]!} disabled={disabled} hideTooltip={hideTooltip} />
  )
  const isView = (kind: ActionKind) => 'isView' in kinds[kind]
  const { left = [], right = [], hideDivider } = customActions
  return (
    <div className={`${css.bar} ${className}`} data-grow={takeAvailableSpace || undefined}>
      {present.filter((kind) => !isView(kind)).map(draw)}
      {left.length > 0 && !hideDivider && <i className={css.rule} />}
      <CustomActionButtons actions={left} />
      <div className={css.view} data-divided={!hideDivider || undefined}>
        {right.length > 0 && (
          <div className={css.item}>
            <CustomActionButtons actions={right} />
          </div>
        )}
        {present.filter(isView).map(draw)}
        {menu && <div className={css.item}>{menu}</div>}
      </div>
    </div>
  )
}

interface ButtonProps {
  kind: ActionKind
  item: ActionBarItem | (() => void)
  disabled?: boolean
  hideTooltip?: boolean
}

/** One action as a bar draws it; panels with a single action use it alone. */
export function ActionBarButton({ kind, item, disabled, hideTooltip }: ButtonProps) {
  const t = useT()
  const { title, Icon } = lookOf(kind)
  const { rootRef, children, control, disableReason, ...button }: ActionBarItem =
    typeof item === 'function' ? { onClick: item } : item
  return (
    <div className={css.item} ref={rootRef}>
      {control ?? (
        <IconButtonWithTooltip
          {...button}
          disabled={button.disabled ?? disabled}
          hideTooltip={hideTooltip}
          icon={Icon && <Icon size={20} />}
          tooltip={title && t(title)}
          disableReason={disableReason ?? t('RIGHTS.MISSING')}
        />
      )}
      {children}
    </div>
  )
}
