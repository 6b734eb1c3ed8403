import { DateTime } from 'luxon'
import type { ReactNode } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../../core/user.tsx'
import { useDefaultCurrency } from '../../data/currency.ts'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { type DataProviderResult, useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { formatNumber, getCurrencySymbol } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import type { Label } from '../../masks/fields/label.ts'
import { widgetColumn } from '../../tables/listColumns.ts'
import { listLink } from '../../tables/listSettings.ts'
import { ButtonOrLink } from '../../ui/buttons/link.tsx'
import text from '../../ui/look/text.module.css'
import { useScreens } from '../../ui/screens/screens.tsx'
import { ComingValue } from '../../ui/waiting/Coming.tsx'
import { NotLoaded } from '../../ui/waiting/FailedAlert.tsx'
import { LabelRow } from './Fact.tsx'
import { useShownPartner } from './useShownPartner.ts'

// Each figure has its own request: the server must calculate them, and few users show them.

const useHolds = (right: UserRight) => hasUserRight(right, useUser()?.benutzerRechte)

const figures = {
  id: null,
  kpis: { salesValues: [{ fromDate: null, toDate: null, value: null }], vacantPositions: null },
} as const

interface FigureProps {
  label: Label
  /** The answer to the figure's request. */
  of: Pick<DataProviderResult<unknown>, 'data' | 'pending' | 'failed' | 'refetch'>
  children: ReactNode
}

/** Shows a figure only after an answer: 0 and "-" would say that there is nothing. */
function Figure({ label, of: { data, pending, failed, refetch }, children }: FigureProps) {
  const isMissing = failed && !data.length
  return (
    <LabelRow label={label}>
      {pending ? <ComingValue /> : isMissing ? <NotLoaded onTryAgain={refetch} /> : children}
    </LabelRow>
  )
}

/** This year's sales and the open amount. */
export function OpenPositions() {
  const t = useT()
  const { entity, id } = useShownPartner()
  const isVisible = useHolds(
    entity === 'customer' ? UserRight.OffenePostenKundenEinsehen : UserRight.OffenePostenLieferantenEinsehen,
  )
  const { currency } = useDefaultCurrency({ skip: !isVisible })
  const answer = useDataProvider(
    {
      untyped: true,
      live: true,
      entity,
      operationName: 'GetKeyFigures',
      data: figures,
      filter: [{ id: { $eq: id } }],
      skip: !isVisible,
    },
    1,
  )
  if (!isVisible) return null
  const kpis = answer.data[0]?.kpis
  const amount = (value?: number | null) => `${formatNumber(value ?? 0)} ${getCurrencySymbol(currency!.name!)}`
  return (
    <Figure label={{ text: `${t('DASHBOARD.SALES')} / ${t('FILE_CONTACTS.OPEN_POSITIONS')}` }} of={answer}>
      {currency?.name && `${amount(currentSales(kpis?.salesValues))} | ${amount(kpis?.vacantPositions)}`}
    </Figure>
  )
}

interface SalesOfYear {
  toDate: string
  value: number | null
}

/** The sales of the first year that has not ended. */
export const currentSales = (years: readonly SalesOfYear[] | null | undefined, today = DateTime.now().toISODate()) =>
  years?.find(({ toDate }) => toDate.slice(0, 10) >= today)?.value ?? 0

const whose = { businessPartner: { id: null, businessPartnerType: null } } as const
/**
 * Filters cannot distinguish a customer's records from those of the supplier with the same id, so suppliers are
 * excluded here.
 */
const isOfCustomer = (
  record: { businessPartner?: { businessPartnerType?: string | null } | null } | null | undefined,
) => record?.businessPartner?.businessPartnerType !== 'LIEFERANT'

export function ServiceContracts() {
  const t = useT()
  const { id } = useShownPartner()
  const isVisible = useHolds(UserRight.WartungsmodulNutzen)
  const answer = useDataProvider(
    {
      live: true,
      entity: 'serviceContract',
      operationName: 'CountServiceContracts',
      data: { id: null, businessPartnerContactCombined: whose },
      filter: [{ mainAddressSdObjMemberId: { $eq: id } }],
      skip: !isVisible,
    },
    WHOLE_LIST,
  )
  if (!isVisible) return null
  const count = answer.data.filter((contract) => isOfCustomer(contract?.businessPartnerContactCombined)).length
  return (
    <Figure label="FILE_SETTINGS.SUBSCRIPTION_CONTRACT" of={answer}>
      {count > 0 && `${count} ${t('COMMON.AVAILABLE')}`}
    </Figure>
  )
}

/** The expected sales, with a link to the opportunities. */
export function Opportunities() {
  const t = useT()
  const { id, entity } = useShownPartner()
  const name: string = useWatch({ name: 'name' })
  const { recordPath } = useScreens()
  const isVisible = useHolds(UserRight.VerkaufschancenNutzen)
  const answer = useDataProvider(
    {
      live: true,
      entity: 'salesOpportunities',
      operationName: 'CountSalesOpportunities',
      data: { id: null, frozen: null, status: null, ...whose },
      filter: [{ businessPartnerId: { $eq: id } }],
      skip: !isVisible,
    },
    WHOLE_LIST,
  )
  if (!isVisible) return null
  const all = answer.data.filter(isOfCustomer)
  const open = all.filter((opportunity) => opportunity?.status === 'ACTIVE' && !opportunity.frozen)
  const ofPartner = { id: 'businessPartner.data.id', value: [{ id, displayName: name }] }
  const active = { id: 'status', value: [{ id: 'ACTIVE', name: t('COMMON.SALESOPPORTUNITIES.ACTIVE') }] }
  const notFrozen = { id: widgetColumn.id, value: { name: t('COMMON.OPEN'), conditions: [{ frozen: { $ne: true } }] } }
  const within = recordPath(entity, id)
  return (
    <Figure label="FILE_SETTINGS.OPPORTUNITIES" of={answer}>
      {all.length > 0 && (
        <>
          <ButtonOrLink className={text.link} href={listLink('salesOpportunities', { within, filter: [ofPartner] })}>
            {`${all.length} ${t('COMMON.AVAILABLE')}`}
          </ButtonOrLink>
          {open.length > 0 && (
            <>
              {'\u00a0|\u00a0'}
              <ButtonOrLink
                className={text.link}
                href={listLink('salesOpportunities', { within, filter: [active, notFrozen, ofPartner] })}
              >
                {`${open.length} ${t('COMMON.OPEN')}`}
              </ButtonOrLink>
            </>
          )}
        </>
      )}
    </Figure>
  )
}
