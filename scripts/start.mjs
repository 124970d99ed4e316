import { parseArgs } from 'node:util'
import { installPackages } from './prepare.mjs'

/** Prints only the message of an error that occurs during the start. */
const stop = ({ message }) => {
  console.error(message)
  process.exit(1)
}
process.on('uncaughtException', stop)

/** With `--host`, other devices in the network can open the app. */
const { host, port } = parseArgs({ options: { host: { type: 'boolean' }, port: { type: 'string' } } }).values
installPackages()

const { createServer } = await import('vite')
const server = await createServer({ server: { host, ...(port && { port: Number(port), strictPort: true }) } })
await server.listen()
process.off('uncaughtException', stop)
server.printUrls()

const { DEMO_ACCOUNTS } = await server.ssrLoadModule('/devserver/accounts.ts')
const width = Math.max(...DEMO_ACCOUNTS.map(({ role }) => role.length))
console.log('\n  Demo accounts (number, password):\n')
for (const { role, title, mobileNo, password } of DEMO_ACCOUNTS) {
  console.log(`  ${mobileNo}  ${password}  ${role.padEnd(width)}  ${title}`)
}

// Drivers can go on duty only in the app and at the plant. This address simulates a phone at the plant.
const { HOME_PLACE } = await server.ssrLoadModule('/devserver/world/seed/tenants.ts')
const { local = [], network = [] } = server.resolvedUrls ?? {}
for (const address of [...local, ...network]) {
  console.log(`\n  For drivers: ${address}?phone=android&position=${HOME_PLACE}\n`)
}
