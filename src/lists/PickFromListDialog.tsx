import { Suspense, useMemo, useState } from 'react'
import { findText, useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import { useTableValue } from '../tables/grid/useTable.tsx'
import { PageHeadContext } from '../tables/view/pageHead.tsx'
import { StartInSearchContext } from '../tables/view/TableSearchField.tsx'
import button from '../ui/buttons/button.module.css'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { CloseIcon } from '../ui/look/icons.tsx'
import text from '../ui/look/text.module.css'
import { type PickFromListProps, useScreens } from '../ui/screens/screens.tsx'
import { useMaskModal } from '../ui/screens/useMaskModal.tsx'
import { NavigationOverlay } from '../ui/stack/NavigationOverlay.tsx'
import { EntityListProviders } from './EntityListProviders.tsx'
import css from './PickFromListDialog.module.css'

/** Shows the list of an entity over the page, with all its features, so that the user can choose records. */
export function PickFromListDialog({ open, onClose, ...page }: PickFromListProps) {
  const title = useTitle(page.entity)
  const [view] = useState(() => ({ title, view: <PickFromListPage onClose={onClose} {...page} /> }))
  return <NavigationOverlay open={open} close={onClose} initialView={view} className={css.whole} />
}

const useTitle = (entity: EntityType) =>
  useT()('COMMON.PICK_FROM', { from: findText(`COMMON.${entity.toUpperCase()}`) })

type PageProps = Omit<PickFromListProps, 'open'>

function PickFromListPage({ entity, prefilter, multiple = false, ...head }: PageProps) {
  // On a phone, the keyboard would cover the list.
  const startsInSearch = useIsScreenFrom('sm')
  const List = useScreens().lists[entity]
  const openMask = useMaskModal()
  const onOpenMask = useMemo(() => ({ handler: openMask }), [openMask])
  if (!List) return null
  return (
    <EntityListProviders entityType={entity} onOpenMask={onOpenMask}>
      <PageHeadContext value={undefined}>
        <div className={css.list}>
          <StartInSearchContext value={startsInSearch}>
            <Suspense>
              <List
                entityType={entity}
                prefilter={prefilter}
                choose={multiple ? 'several' : 'one'}
                onChoose={(id) => head.onConfirm([id])}
              >
                <Head entity={entity} {...head} />
              </List>
            </Suspense>
          </StartInSearchContext>
        </div>
      </PageHeadContext>
    </EntityListProviders>
  )
}

function Head({ entity, onClose, onConfirm }: Pick<PageProps, 'entity' | 'onClose' | 'onConfirm'>) {
  const t = useT()
  const ids = useTableValue(({ selectedFlatRows }) => selectedFlatRows).map((row) => row.original.id)
  return (
    <header className={css.head}>
      <IconButtonWithTooltip quiet size="large" icon={<CloseIcon />} tooltip={t('ALERTS.CLOSE')} onClick={onClose} />
      <h1 className={`${text.heading3} ${text.ellipsis}`}>{useTitle(entity)}</h1>
      {ids.length > 0 && (
        <button type="button" className={`${button.primary} ${css.apply}`} onClick={() => onConfirm(ids)}>
          {t('COMMON.APPLY_SELECTION')}
        </button>
      )}
    </header>
  )
}
