import { use, useMemo, useState } from 'react'
import { usePermissions } from '../../data/permissions.ts'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import { useT } from '../../i18n/texts.ts'
import { ReadingContext } from '../../masks/preview/PreviewForm.tsx'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { ButtonOrLink } from '../../ui/buttons/link.tsx'
import text from '../../ui/look/text.module.css'
import { useScreens } from '../../ui/screens/screens.tsx'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { RelationPopover } from '../relations/RelationPopover.tsx'
import { AddFactButton, SectionHead } from './Fact.tsx'
import css from './infoPanel.module.css'
import { useShownPartner } from './useShownPartner.ts'

const partnerFields = { id: null, name: null } as const
const fields = {
  id: null,
  connection: { id: null, name: null },
  contactB: { id: null, displayName: null },
  businessPartnerB: { id: null, data: { customer: partnerFields, supplier: partnerFields } },
} as const

/** The related companies. A click on the kind of a relation opens it for editing. */
export function RelationList() {
  const t = useT()
  const { entity, id, type } = useShownPartner()
  const mayEdit = usePermissions().untypedPermissions(entity).canEdit()
  const { recordPath } = useScreens()
  const isReading = use(ReadingContext)
  const [head, setHead] = useState<HTMLElement | null>(null)
  const [opened, open] = useState<{ relationId?: number }>()
  const { data, failed, pending, refetch } = useDataProvider(
    {
      live: true,
      entity: 'addressConnection',
      operationName: 'GetRelationsOfPanel',
      data: fields,
      // The type is needed because customers and suppliers can have the same id.
      filter: [{ sdObjMemberIdA: { $eq: id } }, { sdObjTypeA: { $eq: type } }],
    },
    WHOLE_LIST,
  )
  const relations = useMemo(
    () =>
      sortedByName(
        data
          .filter((relation) => relation !== null)
          .map(({ businessPartnerB, ...relation }) => ({ ...relation, other: businessPartnerB?.data })),
        ({ other }) => other?.name,
      ),
    [data],
  )
  return (
    <section aria-label={t('MASK.RELATIONS')}>
      <SectionHead ref={setHead} title={t('MASK.RELATIONS')}>
        <AddFactButton name={t('MASK.RELATION')} disabled={!mayEdit} onClick={() => open({})} />
      </SectionHead>
      <div className={css.long}>
        {failed && <FailedAlert text={t('LISTS_PAGES.FAILED')} onTryAgain={refetch} />}
        {pending && !failed && <ComingLines count={1} />}
        {relations.map(({ id: relationId, connection, contactB, other }) => (
          <dl key={relationId} className={`${css.row} ${css.relation}`}>
            <dt title={connection?.name ?? undefined}>
              <button
                type="button"
                className={text.link}
                disabled={isReading || !mayEdit}
                onClick={() => open({ relationId })}
              >
                {connection?.name}
              </button>
            </dt>
            <dd>
              {other && (
                <ButtonOrLink className={text.link} href={recordPath(businessPartnerEntity(other), other.id)}>
                  {[other.name, contactB?.displayName].filter(Boolean).join(', ')}
                </ButtonOrLink>
              )}
            </dd>
          </dl>
        ))}
      </div>
      <RelationPopover
        open={!!opened}
        anchorEl={head}
        isCreateMode={opened?.relationId === undefined}
        relationId={opened?.relationId}
        businessPartnerId={id}
        businessPartnerType={type}
        onClose={() => open(undefined)}
      />
    </section>
  )
}
