import { ImageUp } from 'lucide-react'
import { type DragEvent, type ReactNode, useState } from 'react'
import { useAppSnackbar } from '../../core/notify.ts'
import { usePageZoom } from '../../core/pageZoom.tsx'
import { uploadProblem } from '../../core/uploadProblem.ts'
import { type BackgroundPicture, useCustomBackgroundsContext } from '../../data/backgrounds.tsx'
import { useT } from '../../i18n/texts.ts'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import text from '../../ui/look/text.module.css'
import { useThemeMode } from '../../ui/look/theme.tsx'
import css from './AppearanceSettings.module.css'
import { ChoiceGroup } from './ChoiceGroup.tsx'

/** The settings for the theme, the zoom and the background picture. */
export function AppearanceSettings() {
  const t = useT()
  const theme = useThemeMode()
  const { zoomLevel, setZoomLevel } = usePageZoom()
  const { standardBackgrounds, customBackgrounds } = useCustomBackgroundsContext()
  return (
    <div className={css.settings}>
      <Section title={t('PAGE_THEME.SETTINGS')}>
        <ChoiceGroup
          label={t('PAGE_THEME.SETTINGS')}
          value={theme.value}
          onChange={theme.set}
          options={[
            { value: 'auto', title: t('PAGE_THEME.AUTO') },
            { value: 'light', title: t('PAGE_THEME.LIGHT') },
            { value: 'dark', title: t('PAGE_THEME.DARK') },
          ]}
        />
      </Section>
      <Section title={t('ZOOM.SETTINGS')}>
        <ChoiceGroup
          label={t('ZOOM.SETTINGS')}
          value={zoomLevel || 100}
          onChange={(level) => void setZoomLevel(level)}
          options={[
            { value: 80, title: t('ZOOM.MINI') },
            { value: 90, title: t('ZOOM.SMALLER') },
            { value: 100, title: t('ZOOM.STANDARD') },
            { value: 110, title: t('ZOOM.BIGGER') },
          ]}
        />
      </Section>
      <Section title={t('BACKGROUND.IMAGE.TITLE')}>
        <div className={css.pictures}>
          <PictureTile />
          {standardBackgrounds.map((picture) => (
            <PictureTile key={picture.id} picture={picture} />
          ))}
        </div>
      </Section>
      <Section title={t('BACKGROUND.IMAGE.TITLE', { context: 'own' })}>
        <div className={css.pictures}>
          {customBackgrounds.map((picture) => (
            <PictureTile key={picture.id} picture={picture} isOwn />
          ))}
          <UploadTile />
        </div>
      </Section>
    </div>
  )
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section>
    <h2 className={text.heading4}>{title}</h2>
    {children}
  </section>
)

/** A picture to select. Without `picture`, the option for no background. */
function PictureTile({ picture, isOwn }: { picture?: BackgroundPicture; isOwn?: boolean }) {
  const t = useT()
  const { activeBackground, setActiveBackground, resetActiveBackground, removeBackground } =
    useCustomBackgroundsContext()
  return (
    <div className={css.tile}>
      <button
        type="button"
        className={css.picture}
        aria-label={picture?.filename ?? t('BACKGROUND.IMAGE.NONE')}
        aria-pressed={activeBackground?.id === picture?.id}
        onClick={() => (picture ? setActiveBackground(picture.id) : resetActiveBackground())}
      >
        {picture && <img src={picture.urlThumbnail} alt="" loading="lazy" />}
      </button>
      {picture && isOwn && (
        <RemoveButton className={css.remove} size="small" iconSize={16} onClick={() => removeBackground(picture.id)} />
      )}
    </div>
  )
}

const FILE_TYPES = ['.jpg', '.jpeg', '.gif', '.png']
const MAX_BYTES = 2_000_000

function UploadTile() {
  const t = useT()
  const { addBackground } = useCustomBackgroundsContext()
  const { enqueueSnackbar, hideApiErrors } = useAppSnackbar()
  const [dragged, setDragged] = useState<'good' | 'bad'>()

  const add = (file: File | undefined) => {
    if (!file) return
    const refuse = (reason: string) => enqueueSnackbar(reason, { variant: 'error', autoHideDuration: 10_000 })
    if (!hasGoodType(file.name))
      return refuse(t('FILE.TYPE.ERROR', { types: FILE_TYPES.map((type) => `'${type}'`).join(', ') }))
    if (file.size > MAX_BYTES) return refuse(t('BACKGROUND.IMAGE.SIZE.ERROR'))
    enqueueSnackbar(t('UPLOADING.BACKGROUND'), { variant: 'info', autoHideDuration: 4000 })
    addBackground(file).catch((error: unknown) => {
      const problem = uploadProblem(error, file.name, t('ERROR.COULD_NOT_REACH_SERVICE'))
      if (!hideApiErrors) enqueueSnackbar(problem, { variant: 'error', autoHideDuration: 4000 })
    })
  }
  return (
    <label
      className={css.upload}
      data-dragged={dragged}
      onDragOver={(event: DragEvent) => {
        event.preventDefault()
        // During a drag, browsers reveal the type of a file but not its name.
        const [item] = event.dataTransfer.items
        setDragged(item && /^image\/(jpeg|gif|png)$/.test(item.type) ? 'good' : 'bad')
      }}
      onDragLeave={() => setDragged(undefined)}
      onDrop={(event) => {
        event.preventDefault()
        setDragged(undefined)
        add(event.dataTransfer.files[0])
      }}
    >
      <ImageUp aria-hidden />
      <input
        type="file"
        className={text.unseen}
        accept={FILE_TYPES.join()}
        aria-label={t('BACKGROUND.IMAGE.ADD')}
        onChange={({ currentTarget }) => {
          add(currentTarget.files?.[0])
          // Otherwise selecting the same file again would fire no event.
          currentTarget.value = ''
        }}
      />
    </label>
  )
}

const hasGoodType = (name: string) => FILE_TYPES.some((type) => name.toLowerCase().endsWith(type))
