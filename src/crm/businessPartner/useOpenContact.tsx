import { useEffect } from 'react'
import { useFormContext, useFormState } from 'react-hook-form'
import { useHasComment, useMask } from '../../masks/mask.tsx'
import { isChanged } from '../../masks/record/values.ts'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { EntityMask, useScreens } from '../../ui/screens/screens.tsx'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { UnsavedChangesDialog } from '../../ui/stack/UnsavedChangesDialog.tsx'

const ADDED = 'hasAddedContact'

type Answer = 'save' | 'discard' | 'stay'

/**
 * Opens the form of a stored or new contact over that of its business partner. `hasAdded` is set after the return from a
 * new one, so that the user can add the next.
 */
export function useOpenContact() {
  const { entity, id } = useMask()
  const { go, goBack, setObjectionListener, getCurrentViewState, setCurrentViewState } = useStackPlace()
  const { getValues } = useFormContext()
  const { defaultValues = {} } = useFormState()
  const save = useSave()
  const hasComment = useHasComment()
  const dialogs = useDialogs()
  const form = useScreens().masks.contact
  useEffect(() => void form?.preload?.(), [form])

  const ask = () =>
    new Promise<Answer>((resolve) => {
      const answer = (given: Answer) => {
        dialogs.close(dialog.id)
        resolve(given)
      }
      const dialog = dialogs.open(UnsavedChangesDialog, {
        onAnswer: (discard) => answer(discard ? 'discard' : 'stay'),
        onSave: () => answer('save'),
      })
    })

  const open = async (contactId?: number | string) => {
    // The form below closes when another view opens over it, so its changes are saved or discarded first.
    if (isChanged(getValues(), defaultValues)) {
      const answer = await ask()
      if (answer === 'stay' || (answer === 'save' && !(await save({ stay: true, all: true })))) return
      // Comments are not saved with the form, so the question about an unsaved comment stays.
      if (answer === 'discard' || !hasComment) setObjectionListener(null)
    }
    const back = () => {
      setObjectionListener(null)
      void goBack()
    }
    setCurrentViewState(ADDED, contactId === undefined)
    await go({
      view: <EntityMask entity="contact" id={contactId} template={{ entity: entity!, id: id! }} onAfterSave={back} />,
    })
  }
  return { open, hasAdded: !!getCurrentViewState(ADDED) }
}
