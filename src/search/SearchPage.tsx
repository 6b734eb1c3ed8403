import { Suspense, useEffect, useId, useRef, useState } from 'react'
import { trackEvent } from '../core/analytics.ts'
import { deployment } from '../core/deployment.ts'
import { useDocumentTitle } from '../core/pageTitle.ts'
import { useCustomBackgroundsContext } from '../data/backgrounds.tsx'
import { useSearchHistory } from '../data/searchHistory.ts'
import { entityName, useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { SearchBarWithDropdown } from '../ui/fields/SearchBarWithDropdown.tsx'
import { SearchHitItem } from '../ui/globalSearch/SearchHitItem.tsx'
import { type SearchableEntity, type SearchItem, useGlobalSearch } from '../ui/globalSearch/useGlobalSearch.ts'
import { useSearchActions } from '../ui/globalSearch/useSearchActions.tsx'
import { isPageCovered, Layer } from '../ui/layers/layers.tsx'
import { Tooltip } from '../ui/layers/Tooltip.tsx'
import { useKeyboardListNavigation } from '../ui/lists/listNavigation.ts'
import { BackgroundImage } from '../ui/look/BackgroundImage.tsx'
import { ArrowBackIcon, InfoIcon } from '../ui/look/icons.tsx'
import text from '../ui/look/text.module.css'
import { useMobileNavigationVisibility } from '../ui/screens/mobileNavigationVisibility.tsx'
import { sections } from '../ui/screens/sections.ts'
import { ComingLines } from '../ui/waiting/Coming.tsx'
import { FailedAlert } from '../ui/waiting/FailedAlert.tsx'
import { lazyImport } from '../ui/waiting/lazy.tsx'
import { LastHits } from './LastHits.tsx'
import css from './SearchPage.module.css'
import { SectionLinks } from './SectionLinks.tsx'

const PlaceSuggestions = lazyImport(() => import('./PlaceSuggestions.tsx'), 'PlaceSuggestions')

const groups = { customer: 'CUSTOMER', supplier: 'SUPPLIER', project: 'PROJECT' } as const

/** The search page of customers, suppliers or projects, with the last opened records and further actions. */
export function SearchPage({ entity }: { entity: SearchableEntity }) {
  const t = useT()
  const { activeBackground } = useCustomBackgroundsContext()
  const [isSearching, setSearching] = useState(false)
  const { actions, create } = useSearchActions(entity)
  const { saveSearchItem } = useSearchHistory()
  const remember = (item: SearchItem) => saveSearchItem(entity, item)
  useDocumentTitle(entityName(entity, 2))
  useEffect(() => trackEvent('Search', { entryPoint: sections[entity].segment }), [entity])
  return (
    <div className={css.page} data-picture={activeBackground ? '' : undefined}>
      {activeBackground && <BackgroundImage src={activeBackground.url} />}
      <div className={css.column} data-searching={isSearching ? '' : undefined}>
        <header className={css.head}>
          <h1 className={text.heading3}>{t(`${groups[entity]}.PAGE_TITLE`)}</h1>
          <Tooltip
            title={t(`${groups[entity]}.PAGE_DESCRIPTION`)}
            placement={useIsScreenFrom('sm') ? 'right' : 'bottom'}
            activateForDisabled={!useIsScreenFrom('xl') && { activeateOnClick: true }}
          >
            <IconButtonWithTooltip
              quiet
              icon={<InfoIcon size={20} />}
              aria-label={t(`${groups[entity]}.PAGE_DESCRIPTION`)}
            />
          </Tooltip>
        </header>
        <Search
          entity={entity}
          isActive={isSearching}
          activate={setSearching}
          actions={actions}
          create={create}
          onSelected={remember}
        />
        <div className={css.below}>
          <LastHits entity={entity} onSelected={remember} />
          <h2 className={css.title}>{t('SEARCH.NEXT_ACTIONS')}</h2>
          <div className={css.actions}>
            {actions.map((action) => (
              <BaseActionButton key={action.title} {...action} />
            ))}
          </div>
        </div>
      </div>
    </div>
  )
}

interface SearchProps extends ReturnType<typeof useSearchActions> {
  entity: SearchableEntity
  isActive: boolean
  activate: (isActive: boolean) => void
  onSelected: (item: SearchItem) => void
}

/** The search field with its results. On a phone it fills the screen while it is active. */
function Search({ entity, isActive, activate, actions, create, onSelected }: SearchProps) {
  const t = useT()
  const id = useId()
  const isWide = useIsScreenFrom('md')
  const [query, setQuery] = useState('')
  const { hits, isCurrent, isComplete, tryAgain } = useGlobalSearch(query, entity)
  const found = query ? hits[entity] : []
  const isWaiting = !!query.trim() && !isCurrent && !found.length
  const { active, setKeyboardLocation, onKeyDown, rowProps } = useKeyboardListNavigation(found, isCurrent)
  const input = useFocusAtFirst()
  useWholePhone(isActive && !isWide)

  const leave = () => activate(false)
  const placeholder = t(`${groups[entity]}.SEARCH_PLACEHOLDER`)
  const footer = isWide ? actions : actions.filter((_, index) => index === 0 || index === actions.length - 1)
  return (
    <div className={css.card} data-active={isActive ? '' : undefined}>
      {isActive && !isWide && <Layer leave={leave} />}
      <SearchBarWithDropdown
        ref={input}
        className={css.search}
        placeholder={placeholder}
        role="combobox"
        aria-expanded={isActive && found.length > 0}
        aria-controls={id}
        aria-activedescendant={isActive && found.length ? `${id}-${active}` : undefined}
        inputValue={query}
        onChange={({ target }) => {
          setQuery(target.value)
          setKeyboardLocation(0)
          activate(true)
        }}
        onClick={() => query && activate(true)}
        onKeyDown={(event) => (event.key === 'Escape' ? leave() : onKeyDown(event))}
        backButton={
          isActive &&
          !isWide && (
            <IconButtonWithTooltip
              size="large"
              icon={<ArrowBackIcon size={20} />}
              aria-label={t('LOGIN.MFA.BACK')}
              onClick={() => {
                setQuery('')
                leave()
              }}
            />
          )
        }
        onClear={
          isActive && !isWide && query
            ? () => {
                setQuery('')
                input.current?.focus()
              }
            : undefined
        }
        active={isActive}
        mobile={!isWide}
        onHideDropDown={leave}
        dropdown={{
          items: (
            <div id={id} role="listbox" aria-label={placeholder}>
              {found.map((hit, index) => (
                <SearchHitItem
                  key={`${hit.item.id}-${hit.contactId ?? ''}`}
                  {...rowProps(index)}
                  id={`${id}-${index}`}
                  aria-selected={index === active}
                  entity={entity}
                  hit={hit}
                  query={query}
                  onClick={() => onSelected(hit.item)}
                />
              ))}
            </div>
          ),
          suggestions: isWaiting ? (
            <ComingLines />
          ) : tryAgain ? (
            <FailedAlert text={t('SEARCH.FAILED')} onTryAgain={tryAgain} />
          ) : (
            isComplete &&
            !found.length && (
              <>
                <p className={css.nothing} role="status">
                  {t('FILE.SEARCH.NOTHING_FOUND')}
                </p>
                {entity !== 'project' && deployment.mapOrigin && deployment.mapKey && (
                  <Suspense>
                    <PlaceSuggestions entity={entity} query={query.trim()} onSelect={create} />
                  </Suspense>
                )}
              </>
            )
          ),
          footer: (
            <footer className={css.footer}>
              {footer.map((action) => (
                <BaseActionButton key={action.title} {...action} />
              ))}
            </footer>
          ),
        }}
      />
      {!isWide && !isActive && <SectionLinks />}
    </div>
  )
}

/** Focuses the field when the page opens, but only on desktops: elsewhere the on-screen keyboard would open. */
function useFocusAtFirst() {
  const input = useRef<HTMLInputElement>(null)
  const hasKeyboard = useIsScreenFrom('xl')
  useEffect(() => {
    if (hasKeyboard && !isPageCovered()) input.current?.focus()
  }, [hasKeyboard])
  return input
}

function useWholePhone(isWanted: boolean) {
  const { show, hide } = useMobileNavigationVisibility()
  useEffect(() => {
    if (!isWanted) return
    hide()
    return show
  }, [isWanted, show, hide])
}
