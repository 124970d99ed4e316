import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'

interface Call {
  /** Plugin and method, such as "Camera.takePhoto". */
  method: string
  options: Record<string, unknown>
}

/** Handlers by method. If a handler throws an error with a `code`, the page receives it as the plugin's error. */
type Answers = Record<string, (options: Record<string, unknown>) => unknown>

interface PluginHeader {
  name: string
  methods: { name: string; rtype?: 'promise' | 'callback' }[]
}

const SHELL = 'node_modules/@capacitor/android'

/**
 * Simulates an Android phone around the page. The native shell's own script calls it, and it offers the methods that
 * the plugins' sources declare. Methods without a handler return an empty result.
 */
export class Phone {
  readonly calls: Call[] = []
  readonly answers: Answers = {
    'App.getInfo': () => ({ version: '0.1.17' }),
    'Device.getId': () => ({ identifier: 'a-phone' }),
    'Filesystem.checkPermissions': () => ({ publicStorage: 'granted' }),
    'Filesystem.readdir': () => ({ files: [] }),
    'LiveUpdate.ready': () => ({ currentBundleId: null, previousBundleId: null, rollback: false }),
    'JPush.checkPermissions': () => ({ permission: 'granted' }),
    'JPush.getRegistrationID': () => ({ registrationId: 'r-1' }),
  }

  private constructor(private readonly page: Page) {}

  static async around(page: Page, origin: string): Promise<Phone> {
    const phone = new Phone(page)
    await page.exposeFunction('__askPhone', (method: string, options: Call['options']) => phone.answer(method, options))
    const script = readFileSync(join(SHELL, 'capacitor/src/main/assets/native-bridge.js'), 'utf8')
    await page.addInitScript(`${bridge(origin)}\n${script}\n${pluginScript(declaredPlugins())}`)
    return phone
  }

  asked(method: string): Call['options'][] {
    return this.calls.filter((call) => call.method === method).map(({ options }) => options)
  }

  /** Sends a plugin's event to the page. */
  async report(plugin: string, event: string, data: object = {}): Promise<void> {
    await this.page.evaluate((told) => window.__tellPage(told), { plugin, event, data })
  }

  /** Presses the back key, which the shell reports twice: to the plugin's listeners and on the document. */
  async pressBack(): Promise<void> {
    await this.report('App', 'backButton', { canGoBack: true })
    await this.page.evaluate(() => document.dispatchEvent(new Event('backbutton')))
  }

  private async answer(method: string, options: Call['options']): Promise<object> {
    this.calls.push({ method, options })
    try {
      return { success: true, data: (await this.answers[method]?.(options)) ?? {} }
    } catch (error) {
      const { message, code } = error as { message: string; code?: string }
      return { success: false, error: { message, code } }
    }
  }
}

declare global {
  interface Window {
    __askPhone(method: string, options: Call['options']): Promise<object>
    __tellPage(told: { plugin: string; event: string; data: object }): void
  }
}

/** Returns a script that passes the page's calls to the phone, and the phone's events to the page's listeners. */
function bridge(origin: string): string {
  return `
    window.WEBVIEW_SERVER_URL = ${JSON.stringify(origin)}
    {
      const listeners = new Map()
      const tell = (reply) => window.androidBridge.onmessage({ data: JSON.stringify(reply) })
      window.androidBridge = {
        async postMessage(text) {
          const { callbackId, pluginId, methodName, options } = JSON.parse(text)
          if (methodName === 'addListener') listeners.set(callbackId, pluginId + '.' + options.eventName)
          else if (methodName === 'removeListener') listeners.delete(options.callbackId)
          else tell({ callbackId, ...await window.__askPhone(pluginId + '.' + methodName, options) })
        },
      }
      window.__tellPage = ({ plugin, event, data }) => {
        for (const [callbackId, heard] of listeners) {
          if (heard === plugin + '.' + event) tell({ callbackId, success: true, save: true, data })
        }
      }
    }`
}

function pluginScript(plugins: PluginHeader[]): string {
  return `
    Capacitor.PluginHeaders = ${JSON.stringify(plugins)}
    Capacitor.Plugins = Object.fromEntries(Capacitor.PluginHeaders.map(({ name }) =>
      [name, { addListener: (event, callback) => Capacitor.addListener(name, event, callback) }]))`
}

/** Reads the plugins' methods from the sources that the shell is built from, so that no test uses a missing method. */
function declaredPlugins(): PluginHeader[] {
  const { dependencies } = readJson<{ dependencies: Record<string, string> }>('package.json')
  const packages = Object.keys(dependencies)
    .map((name) => join('node_modules', name))
    .filter((folder) => readJson<{ capacitor?: { android?: object } }>(join(folder, 'package.json')).capacitor?.android)
  const base = methodsIn(readFileSync(join(SHELL, 'capacitor/src/main/java/com/getcapacitor/Plugin.java'), 'utf8'))
  return [...packages.map((folder) => join(folder, 'android')), join(SHELL, 'capacitor')]
    .flatMap(sourcesIn)
    .flatMap((source) => {
      const [, given, named] = /@CapacitorPlugin\b(?:\(\s*name = "(\w+)")?[^]*?\bclass (\w+)/.exec(source) ?? []
      const name = given ?? named
      return name ? { name, methods: [...methodsIn(source), ...base] } : []
    })
}

function methodsIn(source: string): PluginHeader['methods'] {
  const declared = source.matchAll(
    /@PluginMethod(?:\(([^)]*)\))?\s+(?:@\w+\s+)*(?:public void|(?:override )?fun) (\w+)/g,
  )
  return [...declared].map(([, returns = '', name = '']) => {
    if (returns.includes('RETURN_NONE')) return { name }
    return { name, rtype: returns.includes('RETURN_CALLBACK') ? 'callback' : 'promise' }
  })
}

function sourcesIn(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => /src.main.*\.(java|kt)$/.test(file))
    .map((file) => readFileSync(join(folder, file), 'utf8'))
}

function readJson<Content>(file: string): Content {
  return JSON.parse(readFileSync(file, 'utf8'))
}
