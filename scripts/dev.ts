import { startDevServer } from './devServer'

console.log(await startDevServer(Number(process.env.PORT ?? 5173), true))
