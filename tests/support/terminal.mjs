import { spawn } from 'node:child_process'

// Runs a command as a terminal does. Ctrl-C is pressed when the test says so by closing this process's input, and also
// when the test itself has been ended in whatever way.
const [command, ...words] = process.argv.slice(2)
const child = spawn(command, words, {
  detached: true,
  stdio: ['ignore', 'inherit', 'inherit'],
  shell: process.platform === 'win32',
})
process.stdin.resume().once('end', () => process.kill(-child.pid, 'SIGINT'))
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => {})
// Who is ended by Ctrl-C has no exit code.
child.once('exit', (code) => process.exit(code ?? 0))
