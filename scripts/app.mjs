import { readFileSync, writeFileSync } from 'node:fs'
import { buildScreens, preparePhoneBuild, stop } from './phoneBuild.mjs'
import { run } from './prepare.mjs'

const { settings, release, forCustomers, readPublicKey } = await preparePhoneBuild()
const { APP_PUSH_KEY: pushKey, APP_UPDATE_PUBLIC_KEY: updateKey } = settings
const publicKey = updateKey && readPublicKey(updateKey)
if (forCustomers && !publicKey) {
  stop('Customers get new screens from us alone: set APP_UPDATE_PUBLIC_KEY. The README says how keys are made.')
}

nameVersion()
buildScreens(release)
// The shell's command line needs a newer Node than the project. The package `node` fetches it in its install script, the
// only one that runs on a machine with the company's keys.
const exec = ['exec', '--yes', '--loglevel=error']
const newerNode = [...exec, '--ignore-scripts=false', '--package=node@22', '--', 'npm']
run('npm', [...newerNode, ...exec, '--ignore-scripts', '--package=@capacitor/cli@8.6', '--', 'cap', 'sync'])
configure('android/app/src/main/assets/capacitor.config.json')
configure('ios/App/App/capacitor.config.json')

if (!pushKey) console.log('Without APP_PUSH_KEY the app receives no push messages.')
if (!publicKey) console.log('Without APP_UPDATE_PUBLIC_KEY the app takes new screens unsigned.')

/** Gives both projects the version of package.json, and a version number that grows with it. */
function nameVersion() {
  const { version, build } = JSON.parse(readFileSync('package.json', 'utf8'))
  const [major, minor, patch] = version.split('.').map(Number)
  const number = (major * 1000 + minor) * 1000 + patch
  rewrite('android/app/build.gradle', [
    [/versionCode .*/, `versionCode ${number}`],
    [/versionName .*/, `versionName "${version}"`],
  ])
  rewrite('ios/App/App.xcodeproj/project.pbxproj', [
    // The App Store takes no two packages with the same number, not even after it has refused one.
    [/CURRENT_PROJECT_VERSION = .*/g, `CURRENT_PROJECT_VERSION = ${number}.${build};`],
    [/MARKETING_VERSION = .*/g, `MARKETING_VERSION = ${version};`],
  ])
}

function rewrite(file, changes) {
  const text = readFileSync(file, 'utf8')
  const changed = changes.reduce((result, [pattern, line]) => result.replace(pattern, line), text)
  if (changed !== text) writeFileSync(file, changed)
}

/** Writes the keys into the copies that the shell reads, which are never committed. */
function configure(file) {
  const config = JSON.parse(readFileSync(file, 'utf8'))
  if (pushKey) config.plugins.JPush = { appKey: pushKey, channel: 'default' }
  if (publicKey) config.plugins.LiveUpdate.publicKey = publicKey
  writeFileSync(file, JSON.stringify(config, null, 2))
}
