import type { Locator, Page } from '@playwright/test'

export const button = (page: Page, name: string | RegExp): Locator => page.getByRole('button', { name, exact: true })

/** Returns the form row whose label contains this name. */
export const field = (page: Page, name: string): Locator => page.getByRole('group', { name })

export async function choose(page: Page, name: string, option: string): Promise<void> {
  await field(page, name).getByRole('button').first().click()
  await button(page, option).click()
}

/** Types a value and removes the focus from the field. */
export async function fill(page: Page, name: string, value: string): Promise<void> {
  await field(page, name).getByRole('textbox').fill(value)
  await field(page, name).getByRole('textbox').blur()
}
