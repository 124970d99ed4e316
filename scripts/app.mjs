import { readFileSync, writeFileSync } from 'node:fs'
import { buildWebBundle, preparePhoneBuild, stop } from './phoneBuild.mjs'
import { run } from './prepare.mjs'

const { settings, release, forCustomers, readPublicKey } = await preparePhoneBuild()
const { APP_PUSH_KEY: pushKey, APP_UPDATE_PUBLIC_KEY: updateKey } = settings
const publicKey = updateKey && readPublicKey(updateKey)
if (forCustomers && !publicKey) {
  stop('Customers need signed hot updates: set APP_UPDATE_PUBLIC_KEY. The README describes how to create the keys.')
}

setAppVersion()
buildWebBundle(release)
// The Capacitor CLI needs a newer version of Node than the project. The install script of the package `node` downloads
// that version. No other install script may run, because this machine has the company's keys.
const npmExec = ['exec', '--yes', '--loglevel=error']
const withNewerNode = [...npmExec, '--ignore-scripts=false', '--package=node@22', '--', 'npm']
run('npm', [...withNewerNode, ...npmExec, '--ignore-scripts', '--package=@capacitor/cli@8.6', '--', 'cap', 'sync'])
writeKeys('android/app/src/main/assets/capacitor.config.json')
writeKeys('ios/App/App/capacitor.config.json')

if (!pushKey) console.log('Without APP_PUSH_KEY, the app receives no push messages.')
if (!publicKey) console.log('Without APP_UPDATE_PUBLIC_KEY, the app also installs unsigned hot updates.')

/**
 * Writes the version of package.json into the Android and iOS projects: as a text for users, and as a number that the
 * app stores compare.
 */
function setAppVersion() {
  const { version, build } = JSON.parse(readFileSync('package.json', 'utf8'))
  const [major, minor, patch] = version.split('.').map(Number)
  const number = (major * 1000 + minor) * 1000 + patch
  replaceInFile('android/app/build.gradle', [
    [/versionCode .*/, `versionCode ${number}`],
    [/versionName .*/, `versionName "${version}"`],
  ])
  replaceInFile('ios/App/App.xcodeproj/project.pbxproj', [
    // The App Store never accepts the same number twice, not even if it has rejected the first package.
    [/CURRENT_PROJECT_VERSION = .*/g, `CURRENT_PROJECT_VERSION = ${number}.${build};`],
    [/MARKETING_VERSION = .*/g, `MARKETING_VERSION = ${version};`],
  ])
}

function replaceInFile(file, changes) {
  const text = readFileSync(file, 'utf8')
  const changed = changes.reduce((result, [pattern, replacement]) => result.replace(pattern, replacement), text)
  if (changed !== text) writeFileSync(file, changed)
}

/** Writes the keys into the configuration of a native app. Git ignores this file. */
function writeKeys(file) {
  const config = JSON.parse(readFileSync(file, 'utf8'))
  if (pushKey) config.plugins.JPush = { appKey: pushKey, channel: 'default' }
  if (publicKey) config.plugins.LiveUpdate.publicKey = publicKey
  writeFileSync(file, JSON.stringify(config, null, 2))
}
