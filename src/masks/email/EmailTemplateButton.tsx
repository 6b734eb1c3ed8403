import { Mail } from 'lucide-react'
import { createContext, type ReactNode, type RefObject, use, useRef, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { invariant } from '../../lib/invariant.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import type { MaskProps } from '../../ui/screens.tsx'
import { useOpenForm } from '../../ui/useOpenForm.tsx'
import { EmailTemplatePopover } from './EmailTemplatePopover.tsx'
import { type EmailTemplate, type EmailTemplateKind, useEmailTemplates } from './useEmailTemplates.ts'

/** What a record gives to the mail about it. */
export interface EmailStart {
  /** From whom the mail takes its recipient, company and project. */
  entityTemplate?: MaskProps['template']
  /** As the form for e-mails knows them: `receivers`, `tempFileAttachements` … */
  params?: Record<string, string>
}

interface ProviderProps {
  /** Which templates are offered, in this order. */
  kind: readonly EmailTemplateKind[]
  /** Stand above the others. */
  mainKind?: EmailTemplateKind
  /** Offers a mail without a template, too. */
  noTemplate?: boolean
  /** The button has a second half, which opens the list; a click on the first begins at once. */
  isSplit?: boolean
  /**
   * Asked when somebody writes: saves the record, makes its PDF … Undefined: no mail after all, and whoever refuses has
   * said why. Null stands for "without a template"; undefined where there was none to choose.
   */
  getEmailParams: (template: EmailTemplate | null | undefined) => Promise<EmailStart | undefined>
  children: ReactNode
}

interface EmailTemplateButtonState {
  emailTempaltePickerFieldRef: RefObject<HTMLElement | null>
  onClick: () => void
  onArrowClick: () => void
}

const EmailTemplateButtonContext = createContext<EmailTemplateButtonState | undefined>(undefined)

/** For buttons of one's own; the element with the ref is where the list of templates opens. */
export function useEmailTemplateButton() {
  const state = use(EmailTemplateButtonContext)
  invariant(state, 'Context is null. Make sure you wrapped your component with <EmailTemplateButtonContext />')
  return state
}

/** Lets an `EmailTemplateButton` anywhere below begin a mail about a record. */
export function EmailTemplateButtonProvider(props: ProviderProps) {
  const { kind, mainKind, noTemplate = false, isSplit = false, getEmailParams, children } = props
  const openForm = useOpenForm()
  const anchor = useRef<HTMLElement>(null)
  const [openAt, setOpenAt] = useState<HTMLElement | null>(null)
  const { value: standards, set: setStandards } = useSetting(SettingsCatalogue.standardEmailTemplates())
  const { templates: found, pending } = useEmailTemplates(kind)
  const templates = inOrder(found, kind, standards)
  const isStarting = useRef(false)

  const start = async (template: EmailTemplate | null | undefined) => {
    setOpenAt(null)
    // Saving and printing take a moment: a second click must not write a second mail.
    if (isStarting.current) return
    isStarting.current = true
    const given = await getEmailParams(template).finally(() => {
      isStarting.current = false
    })
    if (!given) return
    openForm({
      entity: 'eMail',
      template: given.entityTemplate,
      params: {
        basedon: 'EmailTemplate',
        ...(template && { emailTemplate: JSON.stringify(template) }),
        forceNoTemplate: String(template === null),
        ...given.params,
      },
    })
  }
  const choose = () => setOpenAt(anchor.current)
  const state: EmailTemplateButtonState = {
    emailTempaltePickerFieldRef: anchor,
    onClick: () => (pending || (!isSplit && templates.length > 1) ? choose() : void start(templates[0])),
    onArrowClick: () =>
      pending || templates.length > 1 || (templates.length === 1 && noTemplate) ? choose() : void start(templates[0]),
  }
  const toggleStandard = ({ id, eMailTemplateKind: kind }: EmailTemplate) =>
    void setStandards({ ...standards, [kind]: standards[kind as EmailTemplateKind] === id ? null : id })
  return (
    <EmailTemplateButtonContext value={state}>
      {children}
      <EmailTemplatePopover
        anchorEl={openAt}
        onClose={() => setOpenAt(null)}
        pending={pending}
        noTemplate={noTemplate}
        templates={templates.filter(({ eMailTemplateKind }) => eMailTemplateKind !== mainKind)}
        mainTemplates={mainKind && templates.filter(({ eMailTemplateKind }) => eMailTemplateKind === mainKind)}
        onTemplateClick={(template) => void start(template)}
        onStandardSelect={toggleStandard}
      />
    </EmailTemplateButtonContext>
  )
}

/** The standard of a kind first, then as the kinds were named, then by name. */
function inOrder(
  templates: readonly EmailTemplate[],
  kinds: readonly EmailTemplateKind[],
  standards: Record<string, number | string | null>,
) {
  const place = ({ eMailTemplateKind }: EmailTemplate) => kinds.indexOf(eMailTemplateKind as EmailTemplateKind)
  return templates
    .filter(({ languageCode }) => languageCode === 0)
    .map((template) => ({ ...template, isStandard: standards[template.eMailTemplateKind] === template.id }))
    .sort(
      (one, other) =>
        Number(other.isStandard) - Number(one.isStandard) ||
        place(one) - place(other) ||
        one.name.localeCompare(other.name),
    )
}

/** Begins a mail about the record around, after a choice among several templates. */
export function EmailTemplateButton({ disabled, disableReason }: { disabled?: boolean; disableReason?: string }) {
  const t = useT()
  const { emailTempaltePickerFieldRef, onClick } = useEmailTemplateButton()
  return (
    <IconButtonWithTooltip
      rootRef={emailTempaltePickerFieldRef}
      icon={<Mail size={20} strokeWidth={1.75} aria-hidden />}
      tooltip={t('COMMON.EMAIL')}
      disabled={disabled}
      disableReason={disableReason}
      onClick={onClick}
    />
  )
}
