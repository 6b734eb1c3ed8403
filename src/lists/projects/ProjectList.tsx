import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { EntityPickerTab, EntityPickerTabBar } from '../../pickers/EntityPickerTabBar.tsx'
import { InPageHead } from '../../tables/view/pageHead.tsx'
import type { ListProps } from '../../ui/screens/screens.tsx'
import { lazyImport } from '../../ui/waiting/lazy.tsx'
import { EntityList } from '../EntityList.tsx'
import { list } from './projects.tsx'

const ProjectAccessList = lazyImport(() => import('./ProjectAccessList.tsx'), 'ProjectAccessList')

/** The list of projects. Master users can also see and change the access rights. */
export function ProjectList(props: ListProps) {
  const isMaster = !!useUser()?.isMaster
  return props.isPage && isMaster ? <ProjectsAndAccess {...props} /> : <EntityList list={list} {...props} />
}

function ProjectsAndAccess(props: ListProps) {
  const t = useT()
  const [view, setView] = useState('LIST')
  return (
    <>
      <InPageHead>
        <EntityPickerTabBar value={view} onChange={setView}>
          <EntityPickerTab value="LIST">{t('PROJECT_TIME.DISPLAY_MODE.LIST')}</EntityPickerTab>
          <EntityPickerTab value="RIGHT">{t('MORE.RIGHTS')}</EntityPickerTab>
        </EntityPickerTabBar>
      </InPageHead>
      {view === 'RIGHT' ? <ProjectAccessList {...props} /> : <EntityList list={list} {...props} />}
    </>
  )
}
