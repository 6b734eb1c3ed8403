import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'

interface Options<Option> {
  reportId: number
  options: Option[]
}
type ByKind<Option> = Record<string, Options<Option>[]>

interface OptionRule {
  optionId: number
  defaultValue: boolean
  userEditAllowed: boolean
}
const freely = { defaultValue: false, userEditAllowed: true }

/**
 * The chosen options of a server report. The whole company shares them. The master user sets the defaults, and which
 * options other users cannot change.
 */
export function useReportOptions(kind: DocumentKind, reportId: number | undefined) {
  const rules = useSetting(SettingsCatalogue.crystalReportOptGlobalConf())
  const choices = useSetting(SettingsCatalogue.crystalReportOptUserConf())
  const type = ObjectTypeByEntity[kind]!
  const rulesHere = optionsOf(rules.value, type, reportId)
  const chosenHere = optionsOf(choices.value, type, reportId)

  const ruleOf = (optionId: number): OptionRule =>
    rulesHere.find((rule) => rule.optionId === optionId) ?? { optionId, ...freely }
  const values = Object.fromEntries([
    ...rulesHere.map(({ optionId, defaultValue }) => [optionId, defaultValue]),
    ...chosenHere.flatMap(({ optionId, value }) => (ruleOf(optionId).userEditAllowed ? [[optionId, value]] : [])),
  ]) as Readonly<Record<string, boolean>>
  return {
    values,
    ruleOf,
    choose: (optionId: number, value: boolean) =>
      void choices.set(withOption(choices.value, type, reportId!, { optionId, value })),
    rule: (rule: OptionRule) => void rules.set(withOption(rules.value, type, reportId!, rule)),
  }
}

const optionsOf = <Option>(stored: ByKind<Option>, type: string, reportId: number | undefined) =>
  stored[type]?.find((report) => report.reportId === reportId)?.options ?? []

function withOption<Option extends { optionId: number }>(
  stored: ByKind<Option>,
  type: string,
  reportId: number,
  option: Option,
): ByKind<Option> {
  const others = (stored[type] ?? []).filter((report) => report.reportId !== reportId)
  const options = optionsOf(stored, type, reportId).filter(({ optionId }) => optionId !== option.optionId)
  return { ...stored, [type]: [...others, { reportId, options: [...options, option] }] }
}
