import { readdirSync } from 'node:fs'
import { loadSettings } from './keys'

// The settings are read from the environment when they are first imported.
loadSettings()

const areas = new URL('./areas/', import.meta.url)
for (const file of readdirSync(areas)) if (/^\w+\.ts$/.test(file)) await import(new URL(file, areas).href)

const { startServer } = await import('./server/http')
const port = await startServer(Number(process.env.PORT ?? 8080))
console.log(`http://localhost:${port}`)
