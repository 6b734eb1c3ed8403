import type { ComponentType, MouseEvent } from 'react'
import { type IconButtonProps, IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { TooltipActionButton } from '../../ui/buttons/TooltipActionButton.tsx'
import type { TableRecord } from '../grid/types.ts'
import type { ActionPlace, CustomAction, CustomActions, RecordId } from './types.ts'

/** An action that knows on which records it works. */
interface BoundAction extends Omit<CustomAction, 'handler' | 'getHref' | 'mode'> {
  onClick?: (event: MouseEvent) => void
  href?: string
}

export interface BoundActions {
  left?: BoundAction[]
  right?: BoundAction[]
  hideDivider?: boolean
}

interface Options {
  custom: CustomActions | undefined
  selectedRowsIdsList: RecordId[]
  selectedRowsData?: TableRecord[]
  /** Offers every action, whatever is selected. */
  skipMode?: boolean
  /** Leaves out what is not meant for this place. */
  section?: ActionPlace
}

/** A list's own actions, as far as they fit the selection. */
export function useCustomActions(options: Options): BoundActions {
  const { custom, selectedRowsIdsList: ids, selectedRowsData: records, skipMode, section } = options
  const bind = (actions: CustomAction[] = []) =>
    actions.filter((action) => isOffered(action, ids.length, { skipMode, section })).map(bindAction(ids, records))
  return { hideDivider: custom?.hideDivider, left: bind(custom?.left), right: bind(custom?.right) }
}

function isOffered(
  { mode, sections }: CustomAction,
  selected: number,
  { skipMode, section }: Pick<Options, 'skipMode' | 'section'>,
) {
  const place = section === 'selection' ? 'toolbar' : section
  if (place && sections && !sections.includes(place)) return false
  if (section === 'selection') return mode === 'Delete' && selected > 1
  if (section === 'toolbar' && mode === 'Delete') return selected === 1
  return skipMode || mode === 'Add' || (mode === 'Edit' && selected === 1) || (mode === 'Delete' && selected > 0)
}

const bindAction =
  (ids: RecordId[], records: TableRecord[] = []) =>
  ({ handler, getHref, mode, ...action }: CustomAction): BoundAction => {
    const [target, data] = mode === 'Delete' ? [ids, records] : [ids[0], records[0]]
    return getHref
      ? { ...action, href: getHref(target) }
      : { ...action, onClick: (event) => handler?.(target, event, data) }
  }

/** As text buttons, or as icons where they have a tooltip. */
export function CustomActionButtons({ actions }: { actions: BoundAction[] }) {
  return actions.map(({ actionKey, IconComponent, title, tooltip, sections: _, ...button }) =>
    tooltip ? (
      <IconButtonWithTooltip key={actionKey} {...button} icon={<IconComponent size={20} />} tooltip={tooltip} />
    ) : (
      <TooltipActionButton key={actionKey} {...button} icon={<IconComponent size={20} />} title={title} />
    ),
  )
}

interface IconsProps {
  actions: BoundActions
  Button?: ComponentType<IconButtonProps>
}

/** As icons, where there is little room: in the head of a preview, at the foot of a phone or floating over its list. */
export const CustomActionIcons = ({ actions, Button = IconButtonWithTooltip }: IconsProps) =>
  [...(actions.left ?? []), ...(actions.right ?? [])].map(
    ({ actionKey, IconComponent, title, tooltip: _, sections: __, ...button }) => (
      <Button key={actionKey} {...button} icon={<IconComponent size={20} />} tooltip={title} />
    ),
  )
