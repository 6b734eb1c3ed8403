import { bootApplication } from './boot.tsx'

void bootApplication()
