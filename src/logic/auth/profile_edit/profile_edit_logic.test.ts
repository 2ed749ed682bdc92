import { expect, test, vi } from 'vitest'
import { ApiClient } from '../../../lib_base/net/api_client'
import type { Route } from '../../../lib_base/routers/route'
import { FakeClock, settle } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { toasts } from '../../../lib_base/testing/toasts'
import { UserManager } from '../../../manager/user/user_manager'
import { UserStore } from '../../../manager/user/user_store'
import { ProfileEditableImage } from '../../../model/auth/profile_editable_image'
import { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import { UserResp } from '../../../model/user/user_resp'
import { memoryFileStore, temporaryDirectory } from '../../../platform/files/file_store'
import { memoryPreferences } from '../../../platform/preferences/preferences'
import { memorySecureStore } from '../../../platform/secure_store/secure_store'
import { studio } from '../../common/voice/fake_studio'
import { VoiceIntroduction } from '../../common/voice/voice_introduction'
import { ProfileEditLogic } from './profile_edit_logic'
import { ProfileEditPhotos } from './profile_edit_photos'
import { ProfileMediaUpload } from './profile_media_upload'

const ann = {
  userId: 'ann',
  token: 'token',
  loginType: 'MOBILE',
  nickname: '安',
  avatar: 'A',
  photos: ['A', 'B', ' ', 'B', 'C'],
  birthDate: '2000-02-29',
  introduction: '你好',
  voiceSignatureUrl: 'V',
  diamonds: 7,
}
const mebibyte = 1_048_576
const page = { isOpen: true } as Route

/** The editor of a user, with a library that hands out what the test says. */
function open(user: object = {}, picked: readonly string[] = [], http = new FakeHttp()) {
  const clock = new FakeClock(new Date(2026, 2, 10).getTime())
  const files = memoryFileStore()
  const api = new ApiClient(http, clock)
  const userManager = new UserManager({
    api,
    store: new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() }),
  })
  userManager.user = UserResp.fromJson({ ...ann, ...user } as never)
  const uploads = { running: 0, most: 0, paths: [] as string[] }
  const tools = {
    files,
    compress: async () => ({ image: new Blob(['small']), attemptCount: 1 }),
    upload: {
      async uploadLocalFile(path: string) {
        uploads.most = Math.max(uploads.most, ++uploads.running)
        uploads.paths.push(path.replace(/\d{10,}/, 'N'))
        // The first takes longest.
        await new Promise<void>((done) => clock.after(100 - uploads.paths.length, done))
        uploads.running--
        return { accessUrl: `https://cdn.test/${path.split('/').at(-1)}` }
      },
    },
  }
  const pickImages = vi.fn(async () => picked.map((path) => ({ path, mimeType: '', type: 'image' as const })))
  const { media } = studio()
  const logic = new ProfileEditLogic({
    api,
    clock,
    userManager,
    media: new ProfileMediaUpload(tools),
    voice: new VoiceIntroduction({ createMedia: () => media, files }),
    photos: (editor) =>
      new ProfileEditPhotos(editor, {
        picker: { pickImages, pickSingleImage: async () => (await pickImages())[0] },
        cropper: {
          cropSelectedImage: async () => ({ sourcePath: '/crops/1.png', kind: 'galleryCropResult' }),
        },
      }),
  })
  logic.open()
  const sent: object[] = []
  http.on('POST /api/v1/users/edit-profile', ({ body }: { body: object }) => {
    sent.push(body)
    return { userId: 'ann', nickname: (body as typeof ann).nickname, birthDate: '2000-02-29' }
  })
  return { logic, clock, files, http, userManager, uploads, pickImages, sent }
}
const photosOf = ({ photos }: ProfileEditLogic) =>
  photos.items.map(({ remoteUrl, localPath }) => remoteUrl || localPath).join(' ')

test('the avatar keeps its place; the album takes each photo once, up to nine, in any order', async () => {
  const { logic, pickImages } = open({}, ['/p/1.jpg', '/p/2.jpg', '/p/1.jpg'])
  const { photos } = logic
  expect(photosOf(logic)).toBe('A B C')
  photos.reorderPhoto(0, 2)
  photos.reorderPhoto(2, 0)
  photos.removePhotoAt(0)
  expect([photosOf(logic), logic.hasChanges]).toEqual(['A B C', false])
  photos.reorderPhoto(1, 2)
  expect([photosOf(logic), logic.hasChanges]).toEqual(['A C B', true])
  photos.reorderPhoto(2, 1)
  expect(logic.hasChanges).toBe(false)

  await photos.addPhotos(page)
  await photos.addPhotos(page)
  expect(photosOf(logic)).toBe('A B C /p/1.jpg /p/2.jpg')
  expect(pickImages).toHaveBeenLastCalledWith(expect.objectContaining({ maxAssets: 4 }))
  await photos.replaceAvatarPhoto(page)
  expect(photosOf(logic)).toBe('/crops/1.png B C /p/1.jpg /p/2.jpg')
  logic.close()

  const full = open({ photos: Array.from({ length: 12 }, (_, at) => `${at}`) }).logic
  expect([photosOf(full), full.photos.canAddPhoto]).toEqual(['A 0 1 2 3 4 5 6 7', false])
  full.close()
})

test.each<[string, Partial<typeof ann> & { review?: string }, (logic: ProfileEditLogic) => unknown]>([
  ['资料暂无变更', {}, () => {}],
  ['请至少上传1张照片', { avatar: '', photos: [] }, () => {}],
  ['请输入昵称', {}, (logic) => (logic.nicknameController.text = '  ')],
  ['昵称最多12个字', {}, (logic) => (logic.nicknameController.text = '👨‍👩‍👧'.repeat(13))],
  ['请选择生日', { birthDate: '' }, () => {}],
  ['暂未对未成年用户开放服务', {}, (logic) => logic.setBirthDate(new Date(2008, 2, 11))],
  ['个人简介最多200字', {}, (logic) => (logic.introductionController.text = '长'.repeat(201))],
  ['昵称正在审核中，请等待审核结果', { review: 'nickname' }, (l) => (l.nicknameController.text = '宁')],
  ['头像正在审核中，请等待审核结果', { review: 'avatar' }, (l) => l.photos.replaceAvatarPhoto(page)],
  [
    '相册正在审核中，请等待审核结果',
    { review: 'photo', photos: ['B', 'C'] },
    (l) => l.photos.removePhotoAt(1),
  ],
  ['语音介绍正在审核中，请等待审核结果', { review: 'voiceSignature' }, (l) => l.voice.apply(undefined)],
])('publishing is refused: %s', async (reason, { review, ...user }, change) => {
  const { logic, sent } = open({ ...user, profileReview: review && { [review]: { status: 'PENDING' } } }, [
    '/p/1.jpg',
  ])
  await change(logic)
  expect([await logic.publish(), toasts, sent]).toEqual([false, [reason], []])
  logic.close()
})

test('who has an album under review can change the rest, also when the album lists the avatar', async () => {
  const { logic, sent } = open({ profileReview: { photo: { status: 'PENDING' } } })
  logic.nicknameController.text = '宁'
  expect([await logic.publish(), sent]).toMatchObject([true, [{ nickname: '宁' }]])
  logic.close()
})

test('what is new is uploaded, three at a time, and goes out in its order with all the rest', async () => {
  const { logic, clock, files, uploads, sent, userManager } = open()
  const local = (name: string) => ProfileEditableImage.local(`/p/${name}`, 'image/png')
  for (const [name, bytes] of [
    ['1.png', 8 * mebibyte],
    ['2.png', mebibyte],
    ['我的 3.heic', mebibyte + 1],
    ['4.png', 1],
  ] as const)
    await files.write(`/p/${name}`, new Blob([new Uint8Array(bytes)]))
  logic.photos.items = [
    local('1.png'),
    local('2.png'),
    ProfileEditableImage.remote('B'),
    local('我的 3.heic'),
    local('4.png'),
  ]
  logic.voice.apply(ProfileVoiceDraft.local('/v/1.m4a', 9_500))
  await files.write('/v/1.m4a', 'voice')
  logic.nicknameController.text = ' 安安 '
  const published = logic.publish()
  expect([logic.isPublishing, await logic.publish()]).toEqual([true, false])
  await clock.pass(1_000)
  expect(await published).toBe(true)
  expect(uploads.paths.toSorted()).toEqual([
    '/p/1.png',
    '/p/2.png',
    '/p/4.png',
    `${temporaryDirectory}/veltrano_profile_edit_upload_N/_3.jpg`,
    '/v/1.m4a',
  ])
  // The voice is uploaded beside the pictures.
  expect(uploads.most).toBe(4)
  expect(sent).toEqual([
    {
      photoUrls: [
        'https://cdn.test/1.png',
        'https://cdn.test/2.png',
        'B',
        'https://cdn.test/_3.jpg',
        'https://cdn.test/4.png',
      ],
      nickname: '安安',
      birthDate: '2000-02-29',
      introduction: '你好',
      voiceSignatureUrl: 'https://cdn.test/1.m4a',
      voiceDurationSeconds: 9,
    },
  ])
  expect(userManager.user).toMatchObject({
    nickname: '安安',
    token: 'token',
    loginType: 'mobile',
    diamonds: 7,
  })
  expect(toasts).toEqual(['资料发布成功'])
  expect(await files.list(temporaryDirectory)).toEqual([])
  logic.close()
  await settle()
  expect(await files.list('/v')).toEqual([])
})

test('what has passed its review is there when the editor opens, and what is new goes out without anything old', async () => {
  const http = new FakeHttp()
  const now = { ...ann, nickname: '安安', avatar: 'N', introduction: '新的' }
  const answer = http.late('GET /api/v1/users/get-info', () => now)
  const { logic, sent } = open({ profileReview: { nickname: { status: 'PENDING' } } }, [], http)
  const nickname = () => [logic.nicknameController.text, logic.currentUser.isNicknameReviewPending]
  expect(nickname()).toEqual(['安', true])
  logic.photos.removePhotoAt(1)
  logic.introductionController.text = '我写的'
  answer()
  await settle()
  expect(nickname()).toEqual(['安安', false])
  expect([photosOf(logic), logic.hasChanges]).toEqual(['N C', true])
  expect(await logic.publish()).toBe(true)
  expect(sent).toMatchObject([{ nickname: '安安', introduction: '我写的', photoUrls: ['N', 'C'] }])
  logic.close()
})

test('a voice that is too short is refused before anything is uploaded; the stored one goes along as it is', async () => {
  const { logic, uploads, sent } = open()
  logic.voice.apply(ProfileVoiceDraft.local('/v/1.m4a', 6_900))
  expect([await logic.publish(), toasts, uploads.paths]).toEqual([false, ['语音介绍时长需为7-15秒'], []])
  logic.voice.apply(ProfileVoiceDraft.remote('V', { durationMs: 9_000 }))
  logic.introductionController.text = ''
  expect(await logic.publish()).toBe(true)
  expect(sent).toMatchObject([{ introduction: '', voiceSignatureUrl: 'V', voiceDurationSeconds: null }])
  logic.close()
})

test('an answer that comes when the page has closed or another is signed in changes nobody', async () => {
  for (const leave of ['close', 'switch']) {
    const { logic, http, userManager } = open()
    http.on('POST /api/v1/users/edit-profile', () => {
      if (leave === 'close') logic.close()
      else userManager.user = UserResp.fromJson({ userId: 'bo', token: 'other', nickname: '波' })
      return { userId: 'ann', nickname: '安安' }
    })
    logic.nicknameController.text = '安安'
    expect([await logic.publish(), logic.isPublishing, toasts]).toEqual([false, false, []])
    expect(userManager.user.nickname).toBe(leave === 'close' ? '安' : '波')
    logic.close()
  }
})
