export const ProjectTimeSettingsPage = (_: { entryPoint: string }) => null
