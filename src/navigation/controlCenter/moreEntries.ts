import { useMemo } from 'react'
import { useUser } from '../../core/user.tsx'
import { useDocumentClasses } from '../../data/documentClasses.tsx'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { useScreens } from '../../ui/screens.tsx'
import { getSearchMatch, type SearchMatch } from '../../ui/searchMatch.ts'
import { NAVIGATION_LINKS, type NavigationTab } from './navigationLinks.ts'

export interface MoreTab {
  id: string
  name: string
  /** The user can see what stands here, but not change it. */
  isLocked: boolean
  groups: MoreGroup[]
}
export interface MoreGroup {
  name: string
  subgroups: MoreSubgroup[]
}
export interface MoreSubgroup {
  name?: string
  links: MoreLink[]
}
export interface MoreLink {
  name: string
  href: string
  disabled: boolean
}

const DOCUMENTS = '/more/entity/document'

/** What the Control Center holds for this user, under its names in his language and in their order. */
export function useMoreTabs(): MoreTab[] {
  const t = useT()
  const user = useUser()
  const { hasScreen } = useScreens()
  const documentClasses = useDocumentClasses()
  const isMaster = !!user?.isMaster
  const language = useLanguage()
  return useMemo(() => {
    const classLinks = [...new Set(documentClasses.map(({ name }) => name))].map((name) => ({
      name,
      href: `${DOCUMENTS}(${encodeURIComponent(name)})`,
      disabled: false,
    }))
    const prepare = ({ name, adminRightsNeeded, groups }: NavigationTab): MoreTab => {
      const isLocked = !!adminRightsNeeded && !isMaster
      const linksOf = (links: NavigationTab['groups'][0]['subgroups'][0]['links']) =>
        links
          .filter(({ href }) => hasScreen(href))
          .flatMap(({ name, href }): MoreLink[] => [
            { name: t(name), href, disabled: isLocked },
            ...(href === DOCUMENTS ? classLinks : []),
          ])
      return {
        id: name,
        name: t(name),
        isLocked,
        groups: groups
          .map((group) => ({
            name: t(group.name),
            subgroups: group.subgroups
              .map(({ name, links }) => ({ name: name && t(name), links: linksOf(links).sort(byName) }))
              .filter(({ links }) => links.length)
              .sort(byName),
          }))
          .filter(({ subgroups }) => subgroups.length)
          .sort(byName),
      }
    }
    return NAVIGATION_LINKS.map(prepare).filter(({ groups }) => groups.length)
  }, [t, language, isMaster, hasScreen, documentClasses])
}

const byName = (a: { name?: string }, b: { name?: string }) => (a.name ?? '').localeCompare(b.name ?? '')

/** The same groups with what a search has found: how often, and which letters. */
export interface FoundGroup {
  name: string
  result: SearchMatch
  matches: number
  subgroups: { name?: string; result: SearchMatch; links: (MoreLink & { result: SearchMatch })[] }[]
}

/** A name that matches brings everything below it along. Without a query everything stays and nothing counts. */
export function computeMoreSearchMatches(groups: readonly MoreGroup[], query: string): FoundGroup[] {
  const wanted = query.trim()
  return groups.map((group) => {
    const result = getSearchMatch(group.name, wanted)
    let matches = 0
    let all = 0
    const subgroups = group.subgroups.map((subgroup) => {
      const found = getSearchMatch(subgroup.name, wanted)
      const links = subgroup.links.map((link) => ({ ...link, result: getSearchMatch(link.name, wanted) }))
      const hits = links.filter((link) => link.result.match)
      all += links.length
      matches += hits.length || (found.match ? links.length : 0)
      return { ...subgroup, result: found, links: !wanted || result.match || found.match ? links : hits }
    })
    return {
      ...group,
      result,
      matches: matches || (result.match ? all : 0),
      subgroups: subgroups.filter(({ links }) => links.length),
    }
  })
}
