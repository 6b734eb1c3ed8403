import { useEffect, useEffectEvent, useState } from 'react'
import { trackEvent } from '../core/analytics.ts'
import { useT } from '../i18n/texts.ts'
import { MaskPageHeader } from '../masks/frame/MaskPageHeader.tsx'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { LabeledInput } from '../ui/fields/LabeledInput.tsx'
import { DeleteIcon } from '../ui/look/icons.tsx'
import { TitledDivider } from '../ui/look/TitledDivider.tsx'
import { useUnsavedInput } from '../ui/stack/leaving.ts'
import { useHistoryStack } from '../ui/stack/StackProvider.tsx'
import { useHomeWidgets, withoutHomeWidgets, withTitle } from '../widgets/homeWidgets.ts'
import { homeWidgetTitle } from './entityWidgets.ts'
import css from './widgets.module.css'

interface Props {
  widgetId: string
  analyticsEntryPoint: string
}

/** Changes the title of a widget and the content of a group. Changes apply immediately. */
export function HomeWidgetSettings({ widgetId, analyticsEntryPoint }: Props) {
  const t = useT()
  const { go } = useHistoryStack()
  const { widgets, change } = useHomeWidgets()
  useEffect(() => trackEvent('OpenHomeWidgetSettings', { entryPoint: analyticsEntryPoint }), [analyticsEntryPoint])
  const widget = widgets.find(({ id }) => id === widgetId)
  const members = (widget?.subWidgetIds ?? []).flatMap((id) => widgets.find((one) => one.id === id) ?? [])
  return (
    <>
      <MaskPageHeader hideBreadcrumbs title={t('SETTINGS.SETTINGS')} subTitle={t('SETTINGS.WIDGET')} />
      <div className={css.settings}>
        <TitleInput title={widget?.title ?? ''} onChange={(title) => change(withTitle(widgetId, title))} />
        {widget?.subWidgetIds && <TitledDivider title="Sub-Widgets" />}
        <ul>
          {members.map((member) => (
            <li key={member.id}>
              {member.type === 'divider' ? (
                <TitledDivider title={member.title} />
              ) : (
                <button
                  type="button"
                  onClick={() =>
                    void go({
                      view: <HomeWidgetSettings widgetId={member.id} analyticsEntryPoint={analyticsEntryPoint} />,
                    })
                  }
                >
                  {homeWidgetTitle(member)}
                </button>
              )}
              <IconButtonWithTooltip
                icon={<DeleteIcon size={20} />}
                tooltip={`${t('COMMON.REMOVE')}: ${homeWidgetTitle(member)}`}
                onClick={() => change(withoutHomeWidgets([member.id]))}
              />
            </li>
          ))}
        </ul>
      </div>
    </>
  )
}

/** The delay before a typed title is saved, in ms: each save sends the whole home page. */
const PAUSE = 500

function TitleInput({ title, onChange }: { title: string; onChange: (title: string) => void }) {
  const t = useT()
  const [typed, type] = useState<string>()
  const isUnsaved = typed !== undefined && typed !== title
  useUnsavedInput(isUnsaved)
  const store = useEffectEvent(() => {
    if (isUnsaved) onChange(typed)
  })
  useEffect(() => {
    const timer = setTimeout(store, PAUSE, typed)
    return () => clearTimeout(timer)
  }, [typed])
  // Closing the settings saves immediately.
  useEffect(() => () => store(), [])
  return <LabeledInput label={t('COMMON.TITLE')} value={typed ?? title} onChange={({ target }) => type(target.value)} />
}
