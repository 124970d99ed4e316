import { parseArgs } from 'node:util'
import { installPackages } from './prepare.mjs'

/** Prints only the message of an error, without its stack trace. */
const exitWithMessage = ({ message }) => {
  console.error(message)
  process.exit(1)
}
process.on('uncaughtException', exitWithMessage)

/** With `--host`, other devices in the network can open the app. */
const { host, port } = parseArgs({ options: { host: { type: 'boolean' }, port: { type: 'string' } } }).values
installPackages()

const { createServer } = await import('vite')
const server = await createServer({ server: { host, ...(port && { port: Number(port), strictPort: true }) } })
await server.listen()
process.off('uncaughtException', exitWithMessage)
server.printUrls()

const { DEMO_ACCOUNTS } = await server.ssrLoadModule('/devserver/accounts.ts')
const roleWidth = Math.max(...DEMO_ACCOUNTS.map(({ role }) => role.length))
console.log('\n  Demo accounts (number, password):\n')
for (const { role, title, mobileNo, password } of DEMO_ACCOUNTS) {
  console.log(`  ${mobileNo}  ${password}  ${role.padEnd(roleWidth)}  ${title}`)
}

// Drivers can go on duty only in the phone app and at the plant. This URL simulates a phone at the plant.
const { HOME_PLACE } = await server.ssrLoadModule('/devserver/world/seed/tenants.ts')
const { local = [], network = [] } = server.resolvedUrls ?? {}
for (const url of [...local, ...network]) {
  console.log(`\n  For drivers: ${url}?phone=android&position=${HOME_PLACE}\n`)
}
