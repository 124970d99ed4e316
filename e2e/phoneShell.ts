import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'

interface Call {
  /** Plugin and method, such as "Camera.getPhoto". */
  method: string
  options: Record<string, unknown>
}

/** Handlers by method. If a handler throws an error with a `code`, the page receives it as the plugin's error. */
type Handlers = Record<string, (options: Record<string, unknown>) => unknown>

interface PluginHeader {
  name: string
  methods: { name: string; rtype?: 'promise' | 'callback' }[]
}

const SHELL = 'node_modules/@capacitor/android'

/**
 * Simulates the Android app around the page. Capacitor's own bridge script runs in the page and forwards the calls of
 * plugins to this class. Methods without a handler return an empty result.
 */
export class Phone {
  readonly calls: Call[] = []
  readonly handlers: Handlers = {
    'App.getInfo': () => ({ version: '0.1.17' }),
    'Device.getId': () => ({ identifier: 'a-phone' }),
    'Filesystem.checkPermissions': () => ({ publicStorage: 'granted' }),
    'Filesystem.readdir': () => ({ files: [] }),
    'LiveUpdate.ready': () => ({ currentBundleId: null, previousBundleId: null, rollback: false }),
    'JPush.checkPermissions': () => ({ permission: 'granted' }),
    'JPush.getRegistrationID': () => ({ registrationId: 'r-1' }),
  }

  private constructor(private readonly page: Page) {}

  static async install(page: Page, origin: string): Promise<Phone> {
    const phone = new Phone(page)
    await page.exposeFunction('__callPhone', (method: string, options: Call['options']) =>
      phone.handle(method, options),
    )
    const script = readFileSync(join(SHELL, 'capacitor/src/main/assets/native-bridge.js'), 'utf8')
    await page.addInitScript(`${bridge(origin)}\n${script}\n${pluginScript(declaredPlugins())}`)
    return phone
  }

  /** Returns the options of all calls of a method. */
  getCalls(method: string): Call['options'][] {
    return this.calls.filter((call) => call.method === method).map(({ options }) => options)
  }

  /** Sends a plugin's event to the page. */
  async emit(plugin: string, name: string, data: object = {}): Promise<void> {
    await this.page.evaluate((event) => window.__emitPhoneEvent(event), { plugin, name, data })
  }

  /** Presses the back key. As on a phone, the plugin's listeners and the document each receive an event. */
  async pressBack(): Promise<void> {
    await this.emit('App', 'backButton', { canGoBack: true })
    await this.page.evaluate(() => document.dispatchEvent(new Event('backbutton')))
  }

  private async handle(method: string, options: Call['options']): Promise<object> {
    this.calls.push({ method, options })
    try {
      return { success: true, data: (await this.handlers[method]?.(options)) ?? {} }
    } catch (error) {
      const { message, code } = error as { message: string; code?: string }
      return { success: false, error: { message, code } }
    }
  }
}

declare global {
  interface Window {
    __callPhone(method: string, options: Call['options']): Promise<object>
    __emitPhoneEvent(event: { plugin: string; name: string; data: object }): void
  }
}

/** Returns a script that passes the page's calls to the phone, and the phone's events to the page's listeners. */
function bridge(origin: string): string {
  return `
    window.WEBVIEW_SERVER_URL = ${JSON.stringify(origin)}
    {
      const listeners = new Map()
      const sendToPage = (message) => window.androidBridge.onmessage({ data: JSON.stringify(message) })
      window.androidBridge = {
        async postMessage(text) {
          const { callbackId, pluginId, methodName, options } = JSON.parse(text)
          if (methodName === 'addListener') listeners.set(callbackId, pluginId + '.' + options.eventName)
          else if (methodName === 'removeListener') listeners.delete(options.callbackId)
          else sendToPage({ callbackId, ...await window.__callPhone(pluginId + '.' + methodName, options) })
        },
      }
      window.__emitPhoneEvent = ({ plugin, name, data }) => {
        for (const [callbackId, eventName] of listeners) {
          if (eventName === plugin + '.' + name) sendToPage({ callbackId, success: true, save: true, data })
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

/** Reads the plugins' methods from their Android sources, so that the page can call only those that exist. */
function declaredPlugins(): PluginHeader[] {
  const { dependencies } = readJson<{ dependencies: Record<string, string> }>('package.json')
  const packages = Object.keys(dependencies)
    .map((name) => join('node_modules', name))
    .filter((folder) => readJson<{ capacitor?: { android?: object } }>(join(folder, 'package.json')).capacitor?.android)
  const inherited = methodsIn(readFileSync(join(SHELL, 'capacitor/src/main/java/com/getcapacitor/Plugin.java'), 'utf8'))
  return [...packages.map((folder) => join(folder, 'android')), join(SHELL, 'capacitor')]
    .flatMap(sourcesIn)
    .flatMap((source) => {
      const [, pluginName, className] =
        /@CapacitorPlugin\b(?:\(\s*name = "(\w+)")?[^]*?\bclass (\w+)/.exec(source) ?? []
      const name = pluginName ?? className
      return name ? { name, methods: [...methodsIn(source), ...inherited] } : []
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
