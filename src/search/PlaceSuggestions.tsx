import { MapPin } from 'lucide-react'
import { useEffect, useState } from 'react'
import { notify } from '../core/notify.ts'
import type { CompanyFields } from '../data/legalNotice.ts'
import { useT } from '../i18n/texts.ts'
import { reportProblem } from '../lib/invariant.ts'
import { useDialogs } from '../ui/layers/dialogs.tsx'
import { SearchListItem } from '../ui/lists/SearchListItem.tsx'
import text from '../ui/look/text.module.css'
import { safeHtml } from '../ui/richText/safeHtml.ts'
import { findDetails, findPlaces, type Place, placeToBusinessPartner } from './places.ts'
import css from './SearchPage.module.css'

interface Props {
  entity: 'customer' | 'supplier'
  query: string
  onSelect: (company: CompanyFields) => void
}

/** Companies from the map service, which can become new customers or suppliers. */
export function PlaceSuggestions({ entity, query, onSelect }: Props) {
  const t = useT()
  const { confirm } = useDialogs()
  const { places, attributions } = usePlaces(query)
  if (!places.length) return null

  const choose = async ({ place_id, name, formatted_address }: Place) => {
    const isWanted = await confirm({
      title: t(NEW[entity]),
      description: (
        <>
          <p>{t('SUGGESTION.CREATE_BUSINESSPARNTER_CONFIRMATION')}</p>
          <h4 className={`${text.heading4} ${css.place}`}>{name}</h4>
          <p>{formatted_address}</p>
        </>
      ),
      confirmLabel: t('COMMON.YES'),
      cancelLabel: t('COMMON.NO'),
      confirmFocused: true,
    })
    if (isWanted) onSelect(placeToBusinessPartner(await findDetails(place_id)))
  }
  return (
    <>
      <h3 className={`${text.caption} ${css.suggested}`}>{t(NEW[entity])}</h3>
      {places.map((place) => (
        <SearchListItem
          key={place.place_id}
          title={`${place.name}, ${place.formatted_address}`}
          icon={<MapPin size="1rem" aria-hidden />}
          onClick={() =>
            void choose(place).catch((error: unknown) => {
              report(error)
              notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error' })
            })
          }
        />
      ))}
      {attributions.map((html) => (
        <p
          key={html}
          className={`${text.caption} ${css.attribution}`}
          // biome-ignore lint/security/noDangerouslySetInnerHtml: `safeHtml` has removed all scripts
          dangerouslySetInnerHTML={{ __html: safeHtml(html) }}
        />
      ))}
    </>
  )
}

const NEW = { customer: 'CUSTOMER.NEW_CUSTOMER', supplier: 'SUPPLIER.NEW_SUPPLIER' } as const

const report = (error: unknown) => reportProblem(String(error))

const nothing: Awaited<ReturnType<typeof findPlaces>> = { places: [], attributions: [] }

/** Returns nothing for an outdated query. */
function usePlaces(query: string) {
  const [found, setFound] = useState({ query, ...nothing })
  useEffect(() => {
    const search = new AbortController()
    findPlaces(query, search.signal).then(
      (answer) => !search.signal.aborted && setFound({ query, ...answer }),
      (error: unknown) => !search.signal.aborted && report(error),
    )
    return () => search.abort()
  }, [query])
  return found.query === query ? found : nothing
}
