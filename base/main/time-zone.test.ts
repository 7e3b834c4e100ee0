import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

const PARIS = '/usr/share/zoneinfo/Europe/Paris';
const BEGIN = 'test -e "$0" && mount -t tmpfs none /etc && ln -s "$0" /etc/localtime && exec "$@"';

/** Runs a module where the machine's time zone can be changed, and nobody else notices. */
function runInParis(code: string) {
  const { TZ: _zone, ...env } = process.env;
  const program = [process.execPath, '--input-type=module', '-e', code];
  const parameters = ['-Urm', 'sh', '-c', BEGIN, PARIS, ...program];
  return spawnSync('unshare', parameters, { env, encoding: 'utf8' });
}

test.runIf(runInParis('').status === 0)('after a journey the day is that of the place', () => {
  const { stdout, stderr } = runInParis(`
    import { symlinkSync, unlinkSync } from 'node:fs';
    import { mock } from 'node:test';
    import { followTimeZone } from '${new URL('./time-zone.ts', import.meta.url)}';
    const monday = new Date('2027-01-03T23:30:00Z');
    const tell = () => console.log(monday.getDate(), monday.getHours());
    mock.timers.enable({ apis: ['setInterval'] });
    followTimeZone(tell);
    tell();
    unlinkSync('/etc/localtime');
    symlinkSync('/usr/share/zoneinfo/Asia/Tokyo', '/etc/localtime');
    mock.timers.tick(120_000);`);
  expect(stderr).toBe('');
  expect(stdout).toBe('4 0\n4 8\n');
});
