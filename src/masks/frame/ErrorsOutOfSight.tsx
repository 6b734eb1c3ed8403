import { textOf, useT } from '../../i18n/texts.ts'
import { capitalize } from '../../lib/text.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { fieldName } from '../history/changedFields.ts'
import { MaskBanner } from './MaskBanner.tsx'
import { useMaskTabContext } from './MaskTabContext.tsx'

/**
 * Lists the errors of fields that the form does not show. Otherwise the user could not see why saving is impossible.
 */
export function ErrorsOutOfSight({ entity }: { entity: EntityType }) {
  const t = useT()
  const { errorsOutOfSight } = useMaskTabContext()
  const nameOf = (path: string) => {
    const [field = path] = path.split('.')
    const serverName = capitalize(entityDefinitions[entity].fieldDefinitions[field]?.alias ?? field)
    // The error of a picked record belongs to its id field.
    const name = field.replace(/Id$/, '')
    const key = name.replace(/[A-Z]/g, '_$&').toUpperCase()
    return fieldName(serverName) ?? textOf('FIELDS', name) ?? textOf('COMMON', key) ?? textOf('INPUTS', key)
  }
  const texts = errorsOutOfSight.map(({ name, message }) => `${nameOf(name) ?? t('MASK.HIDDEN_FIELD')}: ${message}`)
  return texts.length > 0 && <MaskBanner title={t('MASK.SAVING_NOT_POSSIBLE')} text={texts.join('. ')} />
}
