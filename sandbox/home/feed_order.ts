import { Companions, type PublishedSkill } from '../companions/companions'
import { firstFew } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { Posts } from '../posts/posts'
import { OpenRooms } from '../rooms/open_rooms'
import { Rooms } from '../rooms/rooms'
import { promotions } from './promotions'

/** "COMPANION:10001-canyon": what an entry is, and which one. */
export type FeedEntry = string

const offerEntry = ({ id }: { readonly id: string }): FeedEntry => `COMPANION:${id}`
const postEntry = ({ id }: { readonly id: string }): FeedEntry => `DYNAMIC:${id}`
const roomEntry = ({ id }: { readonly id: string }): FeedEntry => `VOICE_ROOM:${id}`

/** The feed begins with so many companions, for those who ask for a few entries only. */
const firstOffers = 3
/** What is new stands below the first row of cards. */
const newsPlace = firstOffers + 1

/** What the home's feed shows, in an order that stays, so that page after page nothing comes twice. */
export class FeedOrder {
  readonly #sandbox: Sandbox
  readonly #companions: Companions
  /** What there was in the beginning, and where. */
  readonly #settled: readonly FeedEntry[]
  readonly #settledPlaces: ReadonlyMap<FeedEntry, number>
  /** What has come since, the newest last; each with the number of those before it. */
  readonly #news: Table<{ readonly entry: FeedEntry; readonly number: number }>
  /** What has come since somebody looked. */
  readonly #waiting: Table<FeedEntry>

  constructor(sandbox: Sandbox) {
    const { world } = sandbox
    const companions = sandbox.service(Companions)
    const posts = sandbox.service(Posts)
    const rooms = sandbox.service(Rooms)
    this.#sandbox = sandbox
    this.#companions = companions
    this.#settled = world.value('hot_feed', () => this.#settle()).value
    this.#settledPlaces = new Map(this.#settled.map((entry, at) => [entry, at]))
    this.#news = world.table('hot_feed_news')
    this.#waiting = world.table('hot_feed_waiting')
    if (this.#waiting.isNew) for (const entry of this.#kinds().flat()) this.#expect(entry)
    companions.changed.listen((userId) => {
      for (const skill of companions.publishedSkillsOf(userId)) this.#expect(offerEntry(skill))
    })
    posts.published.listen((post) => this.#expect(postEntry(post)))
    rooms.opened.listen((room) => this.#expect(roomEntry(room)))
  }

  get length(): number {
    return this.#settled.length + this.#news.size
  }

  at(place: number): FeedEntry {
    const news = this.#news.all()
    const age = place - newsPlace
    const entry =
      age < 0 ? this.#settled[place] : (news.at(-1 - age)?.entry ?? this.#settled[place - news.length])
    return entry ?? ''
  }

  /** Undefined for what was never here. */
  placeOf(entry: FeedEntry): number | undefined {
    const news = this.#news.get(entry)
    if (news) return newsPlace + this.#news.size - 1 - news.number
    const place = this.#settledPlaces.get(entry)
    return place === undefined || place < newsPlace ? place : place + this.#news.size
  }

  /** Puts what has come by now at its place, unless it is gone again. */
  takeNews(): void {
    const waiting = this.#waiting.all()
    if (waiting.length === 0) return
    const idsOf = (kind: string) =>
      waiting.flatMap((entry) => (entry.startsWith(kind) ? entry.slice(kind.length) : []))
    const roomIds = idsOf('VOICE_ROOM:').filter((id) => this.#sandbox.service(Rooms).find(id)?.isOpen)
    const news = [
      ...this.#inTurn(idsOf('COMPANION:').flatMap((id) => this.#companions.findPublishedSkill(id) ?? [])).map(
        offerEntry,
      ),
      ...idsOf('DYNAMIC:')
        .flatMap((id) => this.#sandbox.service(Posts).find(id) ?? [])
        .map(postEntry),
      ...firstFew(new OpenRooms(this.#sandbox), roomIds.length, ({ id }) => roomIds.includes(id)).map(
        roomEntry,
      ),
    ]
    for (const entry of news) this.#news.set(entry, { entry, number: this.#news.size })
    for (const entry of waiting) this.#waiting.delete(entry)
  }

  #expect(entry: FeedEntry): void {
    if (this.placeOf(entry) === undefined) this.#waiting.set(entry, entry)
  }

  /** A companion's further skills come after everybody's first. */
  #inTurn(skills: readonly PublishedSkill[]): readonly PublishedSkill[] {
    return skills
      .map((skill) => ({ skill, rank: this.#companions.publishedSkillsOf(skill.userId).indexOf(skill) }))
      .sort((a, b) => a.rank - b.rank || this.#companions.byAge(a.skill, b.skill))
      .map(({ skill }) => skill)
  }

  /** What people offer, post and open now. */
  #kinds(): readonly (readonly FeedEntry[])[] {
    return [
      this.#inTurn(this.#companions.publishedSkills()).map(offerEntry),
      this.#sandbox.service(Posts).all().map(postEntry),
      [...new OpenRooms(this.#sandbox)].map(roomEntry),
    ]
  }

  /** Each kind is spread evenly, but for what companions do besides their two main skills: that comes last. */
  #settle(): readonly FeedEntry[] {
    const [offers = [], ...others] = this.#kinds()
    const mainOffers = 2 * new Set(this.#companions.publishedSkills().map(({ userId }) => userId)).size
    const entries = [offers.slice(firstOffers, mainOffers), ...others]
      .flatMap((kind) => kind.map((entry, at) => ({ entry, place: (at + 0.5) / kind.length })))
      .sort((a, b) => a.place - b.place)
      .map(({ entry }) => entry)
    entries.unshift(...offers.slice(0, firstOffers))
    entries.push(...offers.slice(mainOffers))
    for (const { id, type, place } of promotions) entries.splice(place, 0, `${type}:${id}`)
    return entries
  }
}
