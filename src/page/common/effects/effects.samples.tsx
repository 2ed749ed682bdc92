/*
 * Plays sample effects over a fast moving message feed, so that they can be watched while the page
 * is busy. A tap on a name stores it with a new run number; the page then builds the resource from
 * the table of JSON objects and gives it to a fresh, looping player. The stop button stores a
 * blank name, which takes the player away. The sample itself only pushes the route that the same
 * group registers.
 */
import { useEffect, useState } from 'preact/hooks'
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { definePage } from '../../../lib_base/routers/page_entry'
import { EffectResource } from '../../../model/media/effect_resource'
import { EffectResourcePlayer } from './effect_resource_player'
import css from './effects.samples.module.css'

const folder = `${location.origin}/media/effects`

const effects: Readonly<Record<string, object>> = {
  玫瑰: { url: `${folder}/rose.svga` },
  皇冠: { url: `${folder}/crown.svga` },
  彩带: { url: `${folder}/confetti.json` },
  火箭: { url: `${folder}/rocket.vap.mp4`, width: 640, height: 1384 },
  火箭原片: { url: `${folder}/rocket.vap.mp4`, format: 'MP4' },
  鲸鱼: { url: `${folder}/whale.vap.mp4`, width: 720, height: 720 },
  烟花: { url: `${folder}/fireworks.mp4` },
  爱心: { url: `${folder}/heart.webp` },
  金币: { url: `${folder}/coin.gif` },
  横幅: { url: `${folder}/banner_crown.svga` },
  损坏: { url: `${folder}/gone.svga`, fallbackImageUrl: `${folder}/rose.webp` },
  没有图片: { url: `${folder}/gone.vap.mp4` },
}

/** A feed that gets two hundred messages a second, as in the fullest voice room. */
function BusyRoom() {
  const [count, setCount] = useState(0)
  useEffect(() => {
    // Each new count schedules the next frame, so the feed runs for as long as it is mounted. At
    // 60 frames a second, 3 a frame make 180 messages. A step from 0 to 3 keeps the keys 3 to 15
    // and replaces three of the 16 rows.
    const frame = requestAnimationFrame(() => setCount(count + 3))
    return () => cancelAnimationFrame(frame)
  }, [count])
  return (
    <ul class={css.feed}>
      {Array.from({ length: 16 }, (_, row) => (
        <li key={count + row}>第 {count + row} 条消息：大家晚上好，欢迎来到房间</li>
      ))}
    </ul>
  )
}

function EffectsPage() {
  // The number is the player's key. A second tap on the same name changes only the number, say
  // from 1 to 2, and that is enough to unmount the old player and start the effect anew.
  const [run, setRun] = useState({ name: '', number: 0 })
  const play = (name: string) => setRun({ name, number: run.number + 1 })
  return (
    <main class={css.page} data-key="effects_sample">
      <BusyRoom />
      <div class={css.names}>
        {['', ...Object.keys(effects)].map((name) => (
          <button type="button" key={name} data-key={`effect_${name}`} onClick={() => play(name)}>
            {name || '停'}
          </button>
        ))}
      </div>
      {run.name && (
        <div class={css.over}>
          <EffectResourcePlayer
            key={run.number}
            dataKey="effect"
            resource={EffectResource.fromJson(effects[run.name])}
            options={{ prepareTimeoutMs: 6000 }}
            loop
          />
        </div>
      )}
    </main>
  )
}

export const samples: SampleGroup = {
  title: '动效',
  samples: [{ name: '礼物与装扮动效', open: () => appNavigator.push('/samples/effects') }],
  pages: [{ name: '/samples/effects', load: async () => definePage({ view: EffectsPage }) }],
}
