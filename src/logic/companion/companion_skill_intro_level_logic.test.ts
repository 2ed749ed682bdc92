/*
 * Tests the page on which a level, a screenshot, a text and a voice are put together, with the
 * picker, cropper, uploads and media replaced by fakes. The open helper pushes the page and keeps
 * the promise of its result, so a test can see exactly what is handed back when the page closes.
 * Saving is then tried with missing parts, with nothing new, with new media, with a failing upload
 * and with the page closed half way.
 */
import { expect, test, vi } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { toasts } from '../../lib_base/testing/toasts'
import { ProfileVoiceDraft } from '../../model/auth/profile_voice_draft'
import { CompanionSkillContentDraft } from '../../model/companion/companion_skill_content_draft'
import { CompanionSkillIntroLevelArgs } from '../../model/companion/companion_skill_route_args'
import { studio } from '../common/voice/fake_studio'
import { CompanionSkillIntroLevelLogic } from './companion_skill_intro_level_logic'

/**
 * Content that can be saved as it is. Its level 'old' isn't among the options that open offers,
 * and it has two screenshots although the page keeps one.
 */
const complete = {
  skillLevelId: 'old',
  skillLevelName: '旧等级',
  description: '好'.repeat(30),
  levelScreenshotUrls: ['/1.png', '/2.png'],
  voiceIntroUrl: '/voice.m4a',
  voiceDurationSeconds: 8,
}

function open(content: object) {
  void appNavigator.replaceAll('/home')
  // Settles when the page closes, with the saved content or with undefined.
  const result = appNavigator.push('/companion/skill-management/detail/intro-level')
  const route = appNavigator.top!
  const { files, media } = studio()
  // The address comes back with spaces around it, and the saved content is expected to have it
  // trimmed.
  const uploadLocalFile = vi.fn(async (path: string) => ({ accessUrl: ` /uploads${path} ` }))
  const pickSingleImage = vi.fn(async () => ({ path: '/photo.jpg', mimeType: '', type: 'image' as const }))
  const logic = new CompanionSkillIntroLevelLogic(
    new CompanionSkillIntroLevelArgs({
      companionSkillId: '7',
      catalogSkillId: 'canyon',
      content: CompanionSkillContentDraft.fromJson(content),
      skillLevelOptions: [{ id: 'rank-1', name: '黄金', genderScope: 'all' }] as never,
    }),
    route,
    {
      picker: { pickSingleImage },
      cropper: {
        cropSelectedImage: async () => ({ sourcePath: '/cropped.png', kind: 'galleryCropResult' }),
      },
      uploads: { uploadLocalFile },
      createMedia: () => media,
      files: { delete: async (path) => void files.delete(path) },
    },
  )
  route.own(logic)
  return { logic, result, route, uploadLocalFile, pickSingleImage, files }
}

test('what is missing is asked for, one thing at a time', async () => {
  const { logic } = open({})
  const save = async () => {
    toasts.length = 0
    await logic.saveLocal()
    return toasts.at(-1)
  }
  expect(await save()).toBe('请选择技能等级')
  logic.selectSkillLevel('rank-1')
  expect(await save()).toBe('请上传等级截图')
  await logic.pickLevelScreenshot()
  expect(await save()).toBe('请填写技能介绍')
  // Each family emoji consists of several code points but counts as one character. 29 of them are
  // therefore too few, even with the spaces around them, and 250 are still allowed, so the next
  // thing asked for is the voice.
  for (const [text, told] of [
    [` ${'👨‍👩‍👧'.repeat(29)} `, '技能介绍不少于30字'],
    ['好'.repeat(251), '技能介绍最多250字'],
    ['👨‍👩‍👧'.repeat(250), '请录制语音介绍'],
  ] as const) {
    logic.descriptionController.text = text
    expect(await save()).toBe(told)
  }
  // Lengths are judged in whole seconds, rounded down: 6,900 ms is 6 and too short, 16,000 ms is
  // 16 and too long, 15,900 ms is 15 and accepted.
  for (const [ms, told] of [
    [6_900, '录音时间太短，至少录制7秒'],
    [16_000, '录音时间过长，最多录制15秒'],
    [15_900, '已更新，返回后点击保存生效'],
  ] as const) {
    logic.voice.apply(ProfileVoiceDraft.local('/clip.m4a', ms))
    expect(await save()).toBe(told)
  }
})

test('what stays as it was isn’t uploaded, and one screenshot is enough', async () => {
  const { logic, result, uploadLocalFile } = open(complete)
  await logic.saveLocal()
  // The old level's name survives although no option has it any more, and the second screenshot is
  // dropped.
  expect(await result).toEqual({ ...complete, levelScreenshotUrls: ['/1.png'] })
  expect(uploadLocalFile).not.toHaveBeenCalled()
})

test('what is new is uploaded, and its recording deleted; a failure keeps everything for another try', async () => {
  const { logic, result, uploadLocalFile, files } = open(complete)
  logic.selectSkillLevel('rank-1')
  await logic.pickLevelScreenshot()
  files.add('/clip.m4a')
  logic.voice.apply(ProfileVoiceDraft.local('/clip.m4a', 9_400))
  // Fails the first upload alone, which is the screenshot's. The recording must still be there
  // afterwards, as the next try needs it.
  uploadLocalFile.mockRejectedValueOnce(new Error('上传失败'))
  await logic.saveLocal()
  expect([toasts.at(-1), logic.isSaving, files.size]).toEqual(['上传失败', false, 1])
  // The second of the two calls is ignored, so each medium is uploaded once.
  await Promise.all([logic.saveLocal(), logic.saveLocal()])
  expect(await result).toEqual({
    ...complete,
    skillLevelId: 'rank-1',
    skillLevelName: '黄金',
    levelScreenshotUrls: ['/uploads/cropped.png'],
    voiceIntroUrl: '/uploads/clip.m4a',
    voiceDurationSeconds: 9,
  })
  // Leaves out the failed call. The screenshot goes before the voice, and each MIME type fits its
  // file's extension.
  expect(uploadLocalFile.mock.calls.slice(1)).toEqual([
    ['/cropped.png', 'skillLevelScreenshot', { mimeType: 'image/png', traceId: '7_level_screenshot_0' }],
    ['/clip.m4a', 'voiceSignature', { mimeType: 'audio/mp4', traceId: '7_voice_intro' }],
  ])
  expect(files.size).toBe(0)
})

test('who leaves during an upload hands nothing back, and hears of nothing', async () => {
  // Both endings of an upload are tried, since a late success must not hand anything back and a
  // late failure must not show a toast.
  for (const outcome of [Promise.resolve({ accessUrl: '/a' }), Promise.reject(new Error('上传失败'))]) {
    const { logic, result, route, uploadLocalFile } = open(complete)
    await logic.pickLevelScreenshot()
    uploadLocalFile.mockReturnValueOnce(outcome)
    const saving = logic.saveLocal()
    // Closed while the screenshot is still on its way, so the save continues after its page has
    // gone.
    route.close()
    await saving
    expect([await result, toasts]).toEqual([undefined, []])
  }
})
