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
import { startTypingAhead } from '../../ui/screens/useTypedAhead.ts'
import { EmailTemplatePopover } from './EmailTemplatePopover.tsx'
import { type EmailTemplate, type EmailTemplateKind, useEmailTemplates } from './useEmailTemplates.ts'

/** The data that a record provides for a mail. */
export interface EmailStart {
  /** The record from which the mail takes its recipient, company and project. */
  entityTemplate?: MaskProps['template']
  /** Parameters of the e-mail form: `receivers`, `tempFileAttachements` … */
  params?: Record<string, string>
}

interface TemplateChoice {
  /** The kinds of templates to offer, in this order. */
  kind: readonly EmailTemplateKind[]
  /** Shown above the others and preferred in this order. One template of each can be made the standard. */
  mainKinds?: readonly EmailTemplateKind[]
  /** Also offers a mail without a template. */
  noTemplate?: boolean
}

export interface TemplateEmail extends TemplateChoice {
  /**
   * Called when the user starts a mail, for example to save the record or create its PDF. Returns undefined to cancel,
   * after telling the user why. The argument is null if the user chose "no template", and undefined if there was no
   * template to choose.
   */
  getEmailParams: (template: EmailTemplate | null | undefined) => Promise<EmailStart | undefined>
}

/** Starts a mail about a record from a template. */
export function useTemplateEmail({ getEmailParams, ...choice }: TemplateEmail) {
  const openMask = useMaskModal()
  const { open, close } = useDialogs()
  const { templates, pending } = useOfferedTemplates(choice)

  // Ignores a second click, because saving and creating a PDF take a moment.
  const start = useOneAtATime(async (template: EmailTemplate | null | undefined) => {
    const typed = startTypingAhead()
    const given = await getEmailParams(template)
    if (!given) return typed.end()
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

/** The action that starts a mail about the selected record of a list. */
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

function TemplateChooser({ open, anchorEl, kind, mainKinds, noTemplate, onClose, onChoose }: ChooserProps) {
  const { templates, pending, toggleStandard } = useOfferedTemplates({ kind, mainKinds })
  const isMain = ({ eMailTemplateKind }: EmailTemplate) => !!mainKinds?.some((main) => main === eMailTemplateKind)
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

/**
 * Sorts the templates: the main kinds first, then the standard of each kind, then by the given order of kinds, then by
 * name.
 */
function useOfferedTemplates({ kind: kinds, mainKinds = [] }: TemplateChoice) {
  const { value: standards, set } = useSetting(SettingsCatalogue.standardEmailTemplates())
  const { templates, pending } = useEmailTemplates(kinds)
  const isStandard = ({ id, eMailTemplateKind: kind }: EmailTemplate) => standards[kind as EmailTemplateKind] === id
  const offered = templates
    .filter(({ languageCode }) => languageCode === 0)
    .map((template) => ({ ...template, isStandard: isStandard(template) }))
    .sort(
      (one, other) =>
        placeIn(mainKinds, one) - placeIn(mainKinds, other) ||
        Number(other.isStandard) - Number(one.isStandard) ||
        placeIn(kinds, one) - placeIn(kinds, other) ||
        one.name.localeCompare(other.name),
    )
  const toggleStandard = (template: EmailTemplate) =>
    void set({ ...standards, [template.eMailTemplateKind]: isStandard(template) ? null : template.id })
  return { templates: offered, pending, toggleStandard }
}

/** Kinds that are not in the list come last. */
function placeIn(kinds: readonly EmailTemplateKind[], { eMailTemplateKind }: EmailTemplate) {
  const index = kinds.indexOf(eMailTemplateKind as EmailTemplateKind)
  return index < 0 ? kinds.length : index
}
