import { useStable } from '../../lib/equal.ts'
import type { MaskConfig } from '../mask.tsx'
import { idsOf } from './fieldEffects.ts'
import { COMING, type FormDefinition, type NewRecord } from './form.ts'
import { idLinksOf, mainContactOf } from './linkedRecords.ts'
import { LINKS, type TakenOver, TEXTS, useMaskTemplate } from './template.ts'
import type { FormValues } from './values.ts'

export function useNewRecord(form: FormDefinition, mask: MaskConfig): NewRecord {
  const { useDefaults = useNoDefaults, takeOver } = form
  const links = LINKS.filter((name) => name in form.fields)
  const texts = TEXTS.filter((name) => name in form.fields)
  const origin = useMaskTemplate(mask, { skip: mask.isEditMode || takeOver === false || !(takeOver || links.length) })
  const taken: TakenOver = { ...origin.data }
  taken.contact ??= mainContactOf(taken.businessPartner)
  const given = presetsOf(mask, form)
  const together = {
    ...Object.fromEntries(links.map((name) => [name, null])),
    ...useDefaults(mask),
    ...Object.fromEntries([...links, ...texts].flatMap((name) => (taken[name] ? [[name, taken[name]]] : []))),
    ...(takeOver && origin.entity && takeOver(taken, origin.entity)),
    ...given,
  }
  const known = Object.fromEntries(
    Object.entries(together).map(([name, value]) => [name, value === COMING ? undefined : value]),
  )
  const values = form.complete?.(known, given) ?? known
  return {
    values: useStable({ ...values, ...idsOf(idLinksOf(form), values) }),
    origin,
    isComing: mask.isCreateMode && (origin.pending || Object.values(together).includes(COMING)),
  }
}

const NO_DEFAULTS = {}
const useNoDefaults = () => NO_DEFAULTS

/** The values that the opening screen sets. */
function presetsOf({ params }: MaskConfig, form: FormDefinition): FormValues {
  if (!params.presetFields) return {}
  try {
    const presets = Object(JSON.parse(params.presetFields))
    return form.presets?.(presets) ?? presets
  } catch {
    console.error("Can't parse presetFields")
    return {}
  }
}
