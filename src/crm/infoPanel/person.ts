import { createContext } from 'react'
import type { ChosenPerson } from '../../ui/screens/screens.tsx'

/** The selected contact, on pages that can show contacts individually. */
export const PersonContext = createContext<ChosenPerson | undefined>(undefined)
