import { SettingsCatalogue } from './settings/catalogue.ts'
import { useSetting } from './settings/SettingsProvider.tsx'

/**
 * The company's own labels for the people and dates of projects. An entry is undefined where the standard label
 * applies.
 */
export function useProjectCaptions() {
  const { value: captions } = useSetting(SettingsCatalogue.projectCaptions())
  return {
    internalProjectManagerCaption: captions?.CaptionProjektleiterIntern,
    externalProjectManagerCaption: captions?.CaptionProjektleiterExtern,
    projectStarDateCaption: captions?.CaptionDatum1,
    projectEndDateCaption: captions?.CaptionDatum4,
    projectStartEndDateCaption: combineDateCaptions(captions?.CaptionDatum1, captions?.CaptionDatum4),
    eventStartDateCaption: captions?.CaptionDatum2,
    eventEndDateCaption: captions?.CaptionDatum3,
    eventStartEndDateCaption: combineDateCaptions(captions?.CaptionDatum2, captions?.CaptionDatum3),
  }
}

/** Combines "Projekt-Beginn" and "Projekt-Ende" to "Projektzeitraum". */
function combineDateCaptions(start?: string, end?: string) {
  if (!start || !end) return undefined
  const [common] = start.split('-')
  return common === end.split('-')[0] ? `${common}zeitraum` : `${start}-${end}`
}
