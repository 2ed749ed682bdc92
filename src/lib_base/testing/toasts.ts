import { beforeEach } from 'vitest'
import { AppToast } from '../widgets/basic/app_toast'

/**
 * What toasts have told the user since the test began. Every unit test has this in place of the message bar:
 *
 *   expect(toasts).toEqual(['保存成功'])
 */
export const toasts: string[] = []

AppToast.show = (text) => {
  if (text.trim() !== '') toasts.push(text)
}

beforeEach(() => {
  toasts.length = 0
})
