import { ChevronsLeft, ChevronsRight } from 'lucide-react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { VerticalActionButton } from '../../ui/buttons/VerticalActionButton.tsx'
import { ResizableArea } from '../../ui/look/ResizableArea.tsx'
import { useTable } from '../grid/useTable.tsx'
import css from './areas.module.css'
import type { TableAreas } from './types.ts'

/** The filters at the left of a list. Collapsed until the user opens them for this entity. */
export function LeftArea({ content, resizable = false, collapseConfig }: NonNullable<TableAreas['left']>) {
  const { entity = '' } = useTable()
  const size = useSetting(leftAreaSize)
  const collapsed = useSetting(collapsedAreas)
  const { left } = collapsed.value
  const isCollapsed = !!collapseConfig && (left[entity] ?? true)
  const toggle = () => void collapsed.set({ ...collapsed.value, left: { ...left, [entity]: !isCollapsed } })

  if (isCollapsed)
    return (
      <div className={css.strip}>
        <VerticalActionButton
          icon={<ChevronsRight size={20} />}
          title={collapseConfig.title}
          aria-expanded={false}
          onClick={toggle}
        />
      </div>
    )
  return (
    <ResizableArea
      className={css.left}
      handles={resizable ? 'right' : []}
      size={size.value}
      minWidth={250}
      maxWidth={500}
      onResize={({ width }) => width && void size.set({ width })}
    >
      <div className={css.scroll}>{content}</div>
      {collapseConfig && (
        <div className={css.fold}>
          <VerticalActionButton
            icon={<ChevronsLeft size={20} />}
            title={collapseConfig.title}
            aria-expanded
            onClick={toggle}
          />
        </div>
      )}
    </ResizableArea>
  )
}

const leftAreaSize = SettingsCatalogue.leftAreaSize()
const collapsedAreas = SettingsCatalogue.tableCollapsedAreas()
