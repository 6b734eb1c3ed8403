import { useMemo } from 'react'
import { useUser } from '../../core/user.tsx'
import { useAreDocumentClassesKnown, useDocumentClasses } from '../../data/documentClasses.tsx'
import { t, useLanguage } from '../../i18n/texts.ts'
import { listName } from '../../tables/listSettings.ts'
import { getSearchMatch, type SearchMatch } from '../../ui/lists/searchMatch.ts'
import { useScreens } from '../../ui/screens/screens.tsx'
import { NAVIGATION_LINKS, type NavigationLink } from './navigationLinks.ts'

interface MoreTab {
  id: string
  name: string
  /** The user can see the links but not open them. */
  isLocked: boolean
  groups: MoreGroup[]
}
interface MoreGroup {
  name: string
  /** Some of its links are still loading. */
  isComing?: boolean
  subgroups: { name?: string; links: MoreLink[] }[]
}
interface MoreLink {
  name: string
  href: string
  disabled: boolean
}

const DOCUMENTS = '/more/entity/document'
const isDocuments = ({ href }: { href: string }) => href === DOCUMENTS

/** The content of the Control Center for this user, sorted by name in their language. */
export function useMoreTabs(): MoreTab[] {
  const language = useLanguage()
  const { hasScreen } = useScreens()
  const isMaster = !!useUser()?.isMaster
  const documentClasses = useDocumentClasses()
  const areClassesKnown = useAreDocumentClassesKnown()

  return useMemo(() => {
    const { compare } = new Intl.Collator(language)
    const byName = (a: { name?: string }, b: { name?: string }) => compare(a.name ?? '', b.name ?? '')
    /** Each document class has its own list. */
    const classLinks = [...new Set(documentClasses.map(({ name }) => name))].map((name) => ({
      name,
      href: `${DOCUMENTS}(${encodeURIComponent(name)})`,
      disabled: false,
    }))
    const prepare = (links: NavigationLink[], disabled: boolean): MoreLink[] =>
      links
        .filter(({ href }) => hasScreen(href))
        .flatMap((link) => [
          { name: link.list ? listName(link.list) : t(link.name), href: link.href, disabled },
          ...(isDocuments(link) ? classLinks : []),
        ])
        .sort(byName)

    return NAVIGATION_LINKS.map(({ name, adminRightsNeeded, groups }) => {
      const isLocked = !!adminRightsNeeded && !isMaster
      return {
        id: name,
        name: t(name),
        isLocked,
        groups: groups
          .map((group) => ({
            name: t(group.name),
            isComing: !areClassesKnown && group.subgroups.some(({ links }) => links.some(isDocuments)),
            subgroups: group.subgroups
              .map(({ name, links }) => ({ name: name && t(name), links: prepare(links, isLocked) }))
              .filter(({ links }) => links.length)
              .sort(byName),
          }))
          .filter(({ subgroups }) => subgroups.length)
          .sort(byName),
      }
    }).filter(({ groups }) => groups.length)
  }, [language, hasScreen, isMaster, documentClasses, areClassesKnown])
}

/** A group with its search matches and their number. */
export interface FoundGroup {
  name: string
  isComing?: boolean
  result: SearchMatch
  matches: number
  subgroups: { name?: string; result: SearchMatch; links: (MoreLink & { result: SearchMatch })[] }[]
}

/** If a name matches, everything below it is included. An empty query keeps everything but counts no matches. */
export function computeMoreSearchMatches(groups: readonly MoreGroup[], query: string): FoundGroup[] {
  const wanted = query.trim()
  return groups.map((group) => {
    const result = getSearchMatch(group.name, wanted)
    let matches = 0
    let all = 0
    const subgroups = group.subgroups.map(({ name, links }) => {
      const found = getSearchMatch(name, wanted)
      const results = links.map((link) => ({ ...link, result: getSearchMatch(link.name, wanted) }))
      const hits = results.filter((link) => link.result.match)
      all += links.length
      matches += hits.length || (found.match ? links.length : 0)
      return { name, result: found, links: !wanted || result.match || found.match ? results : hits }
    })
    return {
      name: group.name,
      isComing: group.isComing,
      result,
      matches: matches || (result.match ? all : 0),
      subgroups: subgroups.filter(({ links }) => links.length),
    }
  })
}
