import { useState } from 'react'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { useT } from '../../i18n/texts.ts'
import { Layer } from '../../ui/layers/layers.tsx'
import page from '../../ui/look/page.module.css'
import { StackHeader } from '../../ui/stack/StackHeader.tsx'
import { StackProvider, useHistoryStack, type ViewStackItem } from '../../ui/stack/StackProvider.tsx'
import css from './ProfilePage.module.css'
import { UserMenu } from './UserMenu.tsx'

/** The user menu as a page, for phones. */
export function ProfilePage() {
  const t = useT()
  const [menu] = useState<ViewStackItem>(() => ({ view: <UserMenu /> }))
  useDocumentTitle(t('NAVIGATION.PROFILE'))
  return (
    <StackProvider initialView={menu}>
      <CurrentView />
    </StackProvider>
  )
}

function CurrentView() {
  const { stack, current, currentStackIndex, goBack, close } = useHistoryStack()
  return (
    <div className={css.page}>
      {currentStackIndex > 0 && <Layer leave={(withPage) => void goBack(withPage ? 0 : undefined)} />}
      <StackHeader
        stack={stack}
        current={current}
        currentIndex={currentStackIndex}
        goBack={(index) => void goBack(index)}
        close={() => void close()}
        hideBreadcrumbs
      />
      <div className={page.reading}>{current?.view}</div>
    </div>
  )
}
