import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { buildWebBundle, preparePhoneBuild, stop } from './phoneBuild.mjs'
import { run } from './prepare.mjs'

const OUTPUT_FOLDER = 'update'

const { settings, release, forCustomers, readPrivateKey, zipWebBundle, createUpdateManifest } =
  await preparePhoneBuild()
const { VITE_HOT_UPDATE_SOURCE: source, APP_UPDATE_PRIVATE_KEY: keyFile, APP_UPDATE_PUBLIC_KEY: publicKey } = settings
if (!/^https:\/\/.*[^/]$/.test(source ?? '')) {
  stop(
    'Set VITE_HOT_UPDATE_SOURCE to the URL of the hot updates. It must begin with https:// and not end with a slash.',
  )
}
const privateKey = keyFile && readPrivateKey(keyFile, publicKey)
if (forCustomers && !privateKey) stop('Customers need signed hot updates: set APP_UPDATE_PRIVATE_KEY.')

// Increase the build number. The version that users see ends with it, so each update shows a different version.
const { version, build } = JSON.parse(readFileSync('package.json', 'utf8'))
run('npm', ['pkg', 'set', `build=${build + 1}`, '--json'])

buildWebBundle(release)
const { appId } = JSON.parse(readFileSync('capacitor.config.json', 'utf8'))
const archive = zipWebBundle('dist')
rmSync(OUTPUT_FOLDER, { recursive: true, force: true })
mkdirSync(OUTPUT_FOLDER)
writeFileSync(`${OUTPUT_FOLDER}/${release}.zip`, archive)
writeFileSync(
  `${OUTPUT_FOLDER}/chcp.json`,
  JSON.stringify(createUpdateManifest(archive, { appId, source, release, version, privateKey }), null, 2),
)

console.log(`Upload the files in ${OUTPUT_FOLDER}/ to ${source}, chcp.json last.`)
if (!privateKey)
  console.log('The update is not signed (APP_UPDATE_PRIVATE_KEY). Apps with a public key will reject it.')
