import { type DocumentNode, gql } from '@apollo/client'
import { useApolloClient, useQuery } from '@apollo/client/react'
import { createContext, type ReactNode, useMemo } from 'react'
import { useRequired } from '../lib/useRequired.ts'
import { useUploadTempFile } from './files.tsx'

export interface BackgroundPicture {
  id: string
  url: string
  urlThumbnail: string
  filename: string
}

interface CustomBackgrounds {
  activeBackground?: BackgroundPicture
  /** The pictures for everybody, then those of the tenant. */
  standardBackgrounds: readonly BackgroundPicture[]
  /** The user's own. */
  customBackgrounds: readonly BackgroundPicture[]
  setActiveBackground: (id: string) => void
  resetActiveBackground: () => void
  /** Fails when the file could not be uploaded. */
  addBackground: (file: File) => Promise<void>
  removeBackground: (id: string) => void
}

const CustomBackgroundsContext = createContext<CustomBackgrounds | null>(null)

/** The picture that a user has chosen for the head of his pages, and those he can choose from. */
export function CustomBackgroundsProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const upload = useUploadTempFile()
  const { data } = useQuery<{ getAppearance: Appearance | null }>(GET_APPEARANCE, { context: { background: true } })
  const appearance = data?.getAppearance

  const value = useMemo<CustomBackgrounds>(() => {
    const standardBackgrounds = [
      ...(appearance?.backgroundImagesGeneral ?? []),
      ...(appearance?.backgroundImagesTenant ?? []),
    ]
    const customBackgrounds = appearance?.backgroundImagesUser ?? []
    const selected = appearance?.configuration?.selectedBackgroundImage
    const change = (mutation: DocumentNode, input: object) => {
      // The client has told the user of a failure; the pictures stay as they were.
      client.mutate({ mutation, variables: { input }, refetchQueries: [GET_APPEARANCE] }).catch(() => {})
    }
    return {
      activeBackground: [...standardBackgrounds, ...customBackgrounds].find(({ id }) => id === selected),
      standardBackgrounds,
      customBackgrounds,
      setActiveBackground: (id) => change(CHANGE_BACKGROUND, { selectedBackgroundImage: id }),
      resetActiveBackground: () => change(CHANGE_BACKGROUND, { selectedBackgroundImage: null }),
      addBackground: async (file) => {
        const { generatedObject } = await upload(file)
        change(ADD_CUSTOM_BACKGROUND, { add: [{ fromTempFile: generatedObject, bgImageType: 'USER' }] })
      },
      removeBackground: (id) => change(ADD_CUSTOM_BACKGROUND, { remove: [id] }),
    }
  }, [appearance, client, upload])
  return <CustomBackgroundsContext value={value}>{children}</CustomBackgroundsContext>
}

export const useCustomBackgroundsContext = () =>
  useRequired(CustomBackgroundsContext, 'useCustomBackgroundsContext must be used within a CustomBackgroundsContext')

interface Appearance {
  backgroundImagesGeneral: BackgroundPicture[] | null
  backgroundImagesTenant: BackgroundPicture[] | null
  backgroundImagesUser: BackgroundPicture[] | null
  configuration: { selectedBackgroundImage: string | null } | null
}

const GET_APPEARANCE = gql`
  query GetAppearance {
    getAppearance {
      backgroundImagesGeneral {
        ...Picture
      }
      backgroundImagesTenant {
        ...Picture
      }
      backgroundImagesUser {
        ...Picture
      }
      configuration {
        selectedBackgroundImage
      }
    }
  }
  fragment Picture on AppearanceBackgroundImage {
    id
    url
    urlThumbnail
    filename
  }
`

const CHANGE_BACKGROUND = gql`
  mutation ChangeBackground($input: UserApperanceConfigurationInput!) {
    modifyUserAppearanceConfiguration(input: $input) {
      configuration {
        selectedBackgroundImage
      }
    }
  }
`

const ADD_CUSTOM_BACKGROUND = gql`
  mutation AddCustomBackground($input: AppearanceSettingsInput!) {
    modifyAppearance(input: $input) {
      __typename
    }
  }
`
