const address = /^(?:(Frau|Mrs|Ms)|Herr|Mr)\.?\s+/i
const titles = /^(?:(?:(?:Dr|Prof|Dipl|Ing|Mag|med|dent|rer|nat|phil|jur|h\.c)\.\S*|Dr|Prof)\s+)+/i
/** The last word, or more if the surname begins with a word such as "von". */
const surname = /^(|.*?\s)((?:von|vom|van|zu|zum|zur|de|del|della|der|den|di|da|du|ten|ter)\s.+|\S+)$/i

/** Reads "Eva Maria Müller", "Müller, Eva Maria" and "Frau Dr. van der Berg". */
export function readPersonName(text: string) {
  const [addressed = '', female] = address.exec(text) ?? []
  const [title = ''] = titles.exec(text.slice(addressed.length)) ?? []
  const name = text.slice(addressed.length + title.length)
  const [, last, first] = /^([^,]+),(.*)$/.exec(name) ?? []
  const [, firstName = '', lastName = name] = last ? [name, first, last] : (surname.exec(name) ?? [])
  return {
    isFemale: !!female,
    fields: { name: lastName.trim(), firstName: firstName.trim(), ...(title && { titleExtension: title.trim() }) },
  }
}
