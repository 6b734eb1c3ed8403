/*
 * Puts the tabs, the search, the outline and the groups of links on one page. The tab, the
 * selected group and the query live in one kept state, and everything shown is computed from it on
 * each render. The search counts the hits per group, the outline shows these counts, and the
 * columns list the groups that remain. Typing can also switch the tab.
 */
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { useCustomBackgroundsContext } from '../../data/backgrounds.tsx'
import { useT } from '../../i18n/texts.ts'
import { SearchBar } from '../../ui/fields/SearchBar.tsx'
import { BackgroundImage } from '../../ui/look/BackgroundImage.tsx'
import { TabRow } from '../../ui/look/TabRow.tsx'
import text from '../../ui/look/text.module.css'
import { PageScroller, useKeptState } from '../../ui/screens/keptPlaces.tsx'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { useFavoriteLinks } from '../favorites/useFavoriteLinks.ts'
import { MoreGroupOutline } from './MoreGroupOutline.tsx'
import { MoreLinkGroup } from './MoreLinkGroup.tsx'
import css from './MorePage.module.css'
import { computeMoreSearchMatches, useMoreTabs } from './moreEntries.ts'
import { PhoneFavorites } from './PhoneFavorites.tsx'

/**
 * Without `tabId` the first tab is open, and without `selectedGroup` no group is left out.
 */
interface View {
  tabId?: string
  selectedGroup?: string
  query: string
}

/** The Control Center: links to all functions of the program. */
export function MorePage() {
  const t = useT()
  const tabs = useMoreTabs()
  const { favoriteLinks } = useFavoriteLinks()
  const { activeBackground } = useCustomBackgroundsContext()
  const [view, setView] = useKeptState<View>('view', { query: '' })
  const { tabId, selectedGroup, query } = view
  useDocumentTitle(t('MORE.TITLE'))

  // A kept id may no longer belong to a tab, so the first one stands in. With no tabs at all `tab`
  // is undefined, which is why it is read with `?.` below.
  const tab = tabs.find(({ id }) => id === tabId) ?? tabs[0]
  const search = (query: string) => {
    // An empty query counts no matches, so `withHits` is empty and clearing the field stays on the
    // open tab.
    const withHits = tabs.filter((one) => computeMoreSearchMatches(one.groups, query).some(({ matches }) => matches))
    // A function on another tab would seem not to exist.
    const isElsewhere = withHits[0] && !withHits.includes(tab!)
    // A switch leaves out `selectedGroup`, because that name belongs to the old tab and would mark
    // all groups of the new one as left out. If the open tab has hits itself, the selection stays.
    setView(isElsewhere ? { tabId: withHits[0]!.id, query } : { ...view, query })
  }
  // The outline gets all groups, even those without hits, while the columns use the shorter
  // `found`.
  const groups = computeMoreSearchMatches(tab?.groups ?? [], query)
  // A query of spaces filters nothing, as `trim` makes it empty.
  const found = query.trim() ? groups.filter(({ matches }) => matches) : groups
  // The groups below one that still grows would move away from the pointer.
  const coming = found.findIndex(({ isComing }) => isComing)
  // If the third of five groups is still coming, the first two are shown, followed by the
  // placeholder. If the first is coming, only the placeholder stands there.
  const shown = coming < 0 ? found : found.slice(0, coming)
  // Only light text is readable on a picture.
  const besideGroups = activeBackground ? 'dark' : undefined
  // The favourites appear only on the first tab and without a query, where they cannot be mistaken
  // for search results. Selecting a group does not shorten the list: the others are just marked as
  // left out.
  return (
    <div className={css.page} data-picture={activeBackground ? '' : undefined}>
      {activeBackground && <BackgroundImage src={activeBackground.url} />}
      <header className={css.head}>
        <TabRow className={css.tabs} items={tabs} value={tab?.id} onChange={(tabId) => setView({ tabId, query })} />
        <SearchBar
          className={css.search}
          inputValue={query}
          onChange={(event) => search(event.target.value)}
          onClear={query ? () => search('') : undefined}
          placeholder={t('MORE.SEARCH_INPUT_PLACEHOLDER')}
        />
        {tab?.isLocked && (
          <p className={`${text.caption} ${css.locked}`}>
            <strong>{t('ALERTS.EDIT.NOT_ALLOWED')}</strong>
          </p>
        )}
      </header>
      <PageScroller className={css.columns}>
        <div className={css.outline} data-theme={besideGroups}>
          <MoreGroupOutline
            groups={groups}
            selectedGroup={selectedGroup}
            onSelectedGroupChange={(selectedGroup) => setView({ ...view, selectedGroup })}
          />
        </div>
        <div className={css.groups}>
          {!query && tab === tabs[0] && <PhoneFavorites />}
          {shown.map((group) => (
            <MoreLinkGroup
              key={group.name}
              group={group}
              isLeftOut={selectedGroup !== undefined && group.name !== selectedGroup}
            />
          ))}
          {coming >= 0 && <ComingPart />}
          {!found.length && <p className={text.second}>{t('MORE.NOTHING_FOUND')}</p>}
        </div>
        <aside className={css.info} data-theme={besideGroups}>
          <h2 className={text.heading4}>{t('MORE.MODULES_AND_FUNCTIONS')}</h2>
          {t('MORE.MODULES_AND_FUNCTIONS.EXPLAINER')
            .split('\n')
            .map((line) => (
              <p key={line}>{line}</p>
            ))}
          {!favoriteLinks.length && (
            <>
              <h2 className={text.heading4}>{t('MORE.INDIVIDUAL_NAVIGATION')}</h2>
              <p>{t('MORE.INDIVIDUAL_NAVIGATION.EXPLAINER')}</p>
            </>
          )}
        </aside>
      </PageScroller>
    </div>
  )
}
