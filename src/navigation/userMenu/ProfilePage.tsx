import { useLayoutEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'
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
  // A tap on the open page in the navigation bar leads back to the menu.
  const { key } = useLocation()
  return (
    <StackProvider key={key} initialView={menu}>
      <CurrentView />
    </StackProvider>
  )
}

function CurrentView() {
  const { stack, current, currentStackIndex, goBack, close } = useHistoryStack()
  const area = useRef<HTMLDivElement>(null)
  const places = useRef<number[]>([])
  // A view starts at its top. After going back, the user is where they were.
  useLayoutEffect(() => {
    places.current.length = currentStackIndex + 1
    area.current!.scrollTop = places.current[currentStackIndex] ?? 0
  }, [currentStackIndex])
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
      <div
        ref={area}
        className={page.reading}
        onScroll={({ currentTarget }) => {
          places.current[currentStackIndex] = currentTarget.scrollTop
        }}
      >
        {current?.view}
      </div>
    </div>
  )
}
