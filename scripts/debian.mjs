import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

// Ubuntu's own packages of browsers are only pointers to another shop.
export const isDebian = () =>
  existsSync('/etc/os-release') && /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'))

export const isRoot = () => process.getuid?.() === 0

/** Installs those packages of Debian. Only root may. */
export function installFromDebian(packages) {
  const apt = (...words) =>
    execFileSync('apt-get', words, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  apt('update', '-qq')
  apt('install', '-y', '-qq', '--no-install-recommends', ...packages)
}
