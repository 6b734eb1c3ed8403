import { PanelLeft } from 'lucide-react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ResizableArea } from '../../ui/look/ResizableArea.tsx'
import { useTable } from '../grid/useTable.tsx'
import css from './areas.module.css'
import type { TableAreas } from './types.ts'

/**
 * Whether the area is closed, and the function that opens or closes it. It starts closed until the user opens it for
 * this entity.
 */
function useCollapsed(title: string | undefined) {
  const { entity = '' } = useTable()
  const collapsed = useSetting(collapsedAreas)
  const { left } = collapsed.value
  const isCollapsed = !!title && (left[entity] ?? true)
  const toggle = () => void collapsed.set({ ...collapsed.value, left: { ...left, [entity]: !isCollapsed } })
  return [isCollapsed, toggle] as const
}

/** Opens and closes the area, if it can be closed. */
export function LeftAreaButton({ title }: { title?: string }) {
  const [isCollapsed, toggle] = useCollapsed(title)
  if (!title) return null
  return (
    <IconButtonWithTooltip
      quiet
      className={css.toggle}
      icon={<PanelLeft size={20} />}
      tooltip={title}
      aria-expanded={!isCollapsed}
      onClick={toggle}
    />
  )
}

/** The width that the user has chosen for all lists; before that, small windows leave more room to the rows. */
export function useLeftAreaSize() {
  const { value, set } = useSetting(leftAreaSize)
  const isWide = useIsScreenFrom('xl')
  const resize = ({ width }: { width?: number }) => width && void set({ width })
  return [value ?? { width: isWide ? 320 : 250 }, resize] as const
}

/** The filters at the left of a list. */
export function LeftArea({ content, title }: NonNullable<TableAreas['left']>) {
  const [size, setSize] = useLeftAreaSize()
  const [isCollapsed] = useCollapsed(title)
  if (isCollapsed) return null
  return (
    <ResizableArea className={css.left} handles="right" size={size} minWidth={250} maxWidth={500} onResize={setSize}>
      <div className={css.scroll}>{content}</div>
    </ResizableArea>
  )
}

const leftAreaSize = SettingsCatalogue.leftAreaSize()
const collapsedAreas = SettingsCatalogue.tableCollapsedAreas()
