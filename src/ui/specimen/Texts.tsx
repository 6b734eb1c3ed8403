import { useState } from 'react'
import { UsersContext } from '../../data/users.tsx'
import { TextEditor } from '../fields/TextEditor.tsx'
import { mentions } from '../richText/colleagues.tsx'
import { SafeHtml } from '../richText/SafeHtml.tsx'
import { TextmarkPickerButton, textmarks } from '../richText/TextmarkList.tsx'
import css from './Specimen.module.css'

const users = ['Anna Berg', 'Otto Kern', 'Miriam Öztürk'].map((displayName, index) => {
  const [firstName = '', lastName = ''] = displayName.split(' ')
  return { id: index + 1, firstName, lastName, displayName, hasLeft: false }
})
const colleagues = { users, usersById: new Map(users.map((user) => [user.id, user])), pending: false }
const tools = [textmarks(), mentions]

/** Embeds the picture in the text, because there is no server. */
const uploadPicture = (file: File) =>
  new Promise<string>((resolve) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(String(reader.result)))
    reader.readAsDataURL(file)
  })

export function Texts() {
  const [html, setHtml] = useState('<p>Sehr geehrte Frau <b>Berg</b>,</p>')
  return (
    <UsersContext value={colleagues}>
      <div className={css.sheet}>
        <TextEditor label="Text" tools={tools} uploadPicture={uploadPicture} value={html} onChange={setHtml} />
        <TextEditor label="Nur zu lesen" minRows={2} disabled value={html} />
        <TextmarkPickerButton type="document" onChange={({ textmarkMarkup }) => setHtml(html + textmarkMarkup)} />
        <SafeHtml html={html} />
      </div>
    </UsersContext>
  )
}
