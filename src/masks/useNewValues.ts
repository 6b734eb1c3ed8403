import { useStable } from '../lib/equal.ts'
import { idsOf } from './fieldEffects.ts'
import type { FormDefinition } from './form.ts'
import { idLinksOf, mainContactOf } from './linkedRecords.ts'
import type { MaskConfig } from './mask.tsx'
import { useMaskTemplate } from './template.ts'
import type { FormValues } from './values.ts'

/** What a new record can take over from the one it is made from. */
const TAKEN_OVER = ['businessPartner', 'contact', 'project', 'projectProcess', 'topicMarkList']

/** The values of a new record, with the ids of all records among them. What has to be asked for arrives later. */
export function useNewValues(form: FormDefinition, mask: MaskConfig): FormValues {
  const { useDefaults = useNoDefaults } = form
  const names = TAKEN_OVER.filter((name) => name in form.fields)
  // A source of its own knows what to take over.
  const template = useMaskTemplate(mask, mask.isEditMode || !names.length || !!form.useSource)
  const taken: FormValues = { ...template.data }
  taken.contact ??= mainContactOf(taken.businessPartner)
  const given = presetsOf(mask, form)
  const together = {
    ...Object.fromEntries(names.map((name) => [name, null])),
    ...useDefaults(mask),
    ...Object.fromEntries(names.flatMap((name) => (taken[name] ? [[name, taken[name]]] : []))),
    ...given,
  }
  const values = form.complete?.(together, given) ?? together
  return useStable({ ...values, ...idsOf(idLinksOf(form), values) })
}

const NO_DEFAULTS = {}
const useNoDefaults = () => NO_DEFAULTS

/** What the screen that opened the form wants to stand in it. */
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
