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
  /** The pictures for all tenants, then those of the active tenant. */
  standardBackgrounds: readonly BackgroundPicture[]
  /** The pictures that the user has uploaded. */
  customBackgrounds: readonly BackgroundPicture[]
  setActiveBackground: (id: string) => void
  resetActiveBackground: () => void
  /** Rejects when the upload fails. */
  addBackground: (file: File) => Promise<void>
  removeBackground: (id: string) => void
}

const CustomBackgroundsContext = createContext<CustomBackgrounds | null>(null)

/** The background picture of the page header, and the pictures to choose from. */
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
      // The GraphQL client reports a failure. The pictures then stay unchanged.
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
