import { Mail } from 'lucide-react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useOneAtATime } from '../../lib/useOneAtATime.ts'
import type { CustomAction } from '../../tables/view/types.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { EmailTemplatePopover } from './EmailTemplatePopover.tsx'
import { type EmailTemplate, type EmailTemplateKind, useEmailTemplates } from './useEmailTemplates.ts'

/** What a record gives to the mail about it. */
export interface EmailStart {
  /** From whom the mail takes its recipient, company and project. */
  entityTemplate?: MaskProps['template']
  /** As the form for e-mails knows them: `receivers`, `tempFileAttachements` … */
  params?: Record<string, string>
}

interface TemplateChoice {
  /** Which templates are offered, in this order. */
  kind: readonly EmailTemplateKind[]
  /** Stand above the others; one of them can be made the standard. */
  mainKind?: EmailTemplateKind
  /** Offers a mail without a template, too. */
  noTemplate?: boolean
}

export interface TemplateEmail extends TemplateChoice {
  /**
   * Asked when somebody writes: saves the record, makes its PDF … Undefined: no mail after all, and whoever refuses has
   * said why. Null stands for "without a template"; undefined where there was none to choose.
   */
  getEmailParams: (template: EmailTemplate | null | undefined) => Promise<EmailStart | undefined>
}

/** Begins a mail about a record, from a template. */
export function useTemplateEmail({ getEmailParams, ...choice }: TemplateEmail) {
  const openMask = useMaskModal()
  const { open, close } = useDialogs()
  const { templates, pending } = useOfferedTemplates(choice.kind)

  // Saving and printing take a moment.
  const start = useOneAtATime(async (template: EmailTemplate | null | undefined) => {
    const given = await getEmailParams(template)
    if (!given) return
    openMask({
      entity: 'eMail',
      template: given.entityTemplate,
      params: {
        basedon: 'EmailTemplate',
        ...(template && { emailTemplate: JSON.stringify(template) }),
        forceNoTemplate: String(template === null),
        ...given.params,
      },
    })
  })
  const choose = (anchorEl: HTMLElement | null) => {
    const { id } = open(TemplateChooser, {
      ...choice,
      anchorEl,
      onClose: () => close(id),
      onChoose: (template) => {
        close(id)
        void start(template)
      },
    })
  }
  return { templates, pending, start, choose }
}

interface ActionOptions extends TemplateChoice {
  getEmailParams: (record: AnyRecord) => EmailStart | undefined | Promise<EmailStart | undefined>
}

/** The same for the selected record of a list. */
export function useTemplateEmailAction(
  record: AnyRecord | undefined,
  { getEmailParams, ...choice }: ActionOptions,
): CustomAction {
  const t = useT()
  const { templates, pending, start, choose } = useTemplateEmail({
    ...choice,
    getEmailParams: async () => record && getEmailParams(record),
  })
  return {
    actionKey: 'writeEmail',
    IconComponent: Mail,
    title: t('COMMON.EMAIL'),
    mode: 'oneSelected',
    onClick: ({ currentTarget }) => {
      if (pending || templates.length) choose(currentTarget)
      else void start(undefined)
    },
  }
}

interface ChooserProps extends TemplateChoice {
  open: boolean
  anchorEl: HTMLElement | null
  onClose: () => void
  onChoose: (template: EmailTemplate | null) => void
}

function TemplateChooser({ open, anchorEl, kind, mainKind, noTemplate, onClose, onChoose }: ChooserProps) {
  const { templates, pending, toggleStandard } = useOfferedTemplates(kind)
  const isMain = ({ eMailTemplateKind }: EmailTemplate) => eMailTemplateKind === mainKind
  return (
    <EmailTemplatePopover
      anchorEl={open ? anchorEl : null}
      onClose={onClose}
      pending={pending}
      noTemplate={noTemplate}
      templates={templates.filter((template) => !isMain(template))}
      mainTemplates={templates.filter(isMain)}
      onTemplateClick={onChoose}
      onStandardSelect={toggleStandard}
    />
  )
}

/** The standard of a kind first, then as the kinds were named, then by name. */
function useOfferedTemplates(kinds: readonly EmailTemplateKind[]) {
  const { value: standards, set } = useSetting(SettingsCatalogue.standardEmailTemplates())
  const { templates, pending } = useEmailTemplates(kinds)
  const place = ({ eMailTemplateKind }: EmailTemplate) => kinds.indexOf(eMailTemplateKind as EmailTemplateKind)
  const isStandard = ({ id, eMailTemplateKind: kind }: EmailTemplate) => standards[kind as EmailTemplateKind] === id
  const offered = templates
    .filter(({ languageCode }) => languageCode === 0)
    .map((template) => ({ ...template, isStandard: isStandard(template) }))
    .sort(
      (one, other) =>
        Number(other.isStandard) - Number(one.isStandard) ||
        place(one) - place(other) ||
        one.name.localeCompare(other.name),
    )
  const toggleStandard = (template: EmailTemplate) =>
    void set({ ...standards, [template.eMailTemplateKind]: isStandard(template) ? null : template.id })
  return { templates: offered, pending, toggleStandard }
}
