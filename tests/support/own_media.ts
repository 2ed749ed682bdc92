import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at } from './find'
import { fingersOn } from './fingers'

/** Photos that the app hasn't seen yet, from the sandbox's pictures. The first time it asks for them by itself. */
export async function pickPhotos(
  phone: Page,
  opener: string,
  names: readonly string[],
  { isFirst = false } = {},
): Promise<void> {
  const chooser = phone.waitForEvent('filechooser')
  await phone.tap(at(opener))
  if (!isFirst) await phone.tap(at('media_sheet_limited_access_action'))
  await (await chooser).setFiles(names.map((name) => `sandbox/pictures/files/${name}.webp`))
  await phone.tap(at('media_sheet_confirm_button'))
}

/** Records a voice introduction that is long enough. */
export async function recordVoice(phone: Page, opener: string): Promise<void> {
  await phone.tap(at(opener))
  const button = phone.locator(at('profile_edit_voice_record_button'))
  await button.waitFor()
  const fingers = await fingersOn(phone)
  const { x, y, width, height } = (await button.boundingBox())!
  await fingers.tap([x + width / 2, y + height / 2], () =>
    expect
      .poll(async () => Number(await phone.textContent(at('profile_edit_voice_seconds'))))
      .toBeGreaterThan(7),
  )
  await phone.tap(`${at('profile_edit_voice_confirm_button')}:enabled`)
}
