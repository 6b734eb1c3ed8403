import { textOf, useT } from '../../i18n/texts.ts'
import { capitalize } from '../../lib/text.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { fieldName } from '../history/changedFields.ts'
import { MaskBanner } from './MaskBanner.tsx'
import { useMaskTabContext } from './MaskTabContext.tsx'

/** Beside a field that the form does not show nobody could read what keeps the record from being saved. */
export function ErrorsOutOfSight({ entity }: { entity: EntityType }) {
  const t = useT()
  const { errorsOutOfSight } = useMaskTabContext()
  const nameOf = (path: string) => {
    const [field = path] = path.split('.')
    const serverName = capitalize(entityDefinitions[entity].fieldDefinitions[field]?.alias ?? field)
    // What is wrong with a picked record is known by its id.
    return fieldName(serverName) ?? textOf('FIELDS', field.replace(/Id$/, '')) ?? field
  }
  const texts = errorsOutOfSight.map(({ name, message }) => `${nameOf(name)}: ${message}`)
  return texts.length > 0 && <MaskBanner title={t('MASK.SAVING_NOT_POSSIBLE')} text={texts.join('. ')} />
}
