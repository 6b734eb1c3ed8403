import { createContext } from 'react'
import type { ChosenPerson } from '../../ui/screens/screens.tsx'

/** Where the people of a company can be looked at, each for himself. */
export const PersonContext = createContext<ChosenPerson | undefined>(undefined)
