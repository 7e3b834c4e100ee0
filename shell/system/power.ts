// How the machine fares: on its battery or not, hot or not, and since when nobody has touched it.

import { type Address, openDesktopBus, openSystemBus, PROPERTIES } from './desktop-bus.ts';

const POWER: Address = {
  destination: 'org.freedesktop.UPower',
  path: '/org/freedesktop/UPower',
  interface: 'org.freedesktop.UPower',
};

/** Says when the machine is too hot to work at full speed. */
const PROFILES: Address = {
  destination: 'net.hadess.PowerProfiles',
  path: '/net/hadess/PowerProfiles',
  interface: 'net.hadess.PowerProfiles',
};

/** Calls `listener` now and with each change. Where the system does not tell, it is never called. */
export function followPowerSource(listener: (isOnBattery: boolean) => void): Promise<void> {
  return followProperty(POWER, 'OnBattery', (value) => listener(value === true));
}

/** The same for a machine that slows itself down to cool off. */
export function followHeat(listener: (isHot: boolean) => void): Promise<void> {
  return followProperty(PROFILES, 'PerformanceDegraded', (reason) =>
    listener(reason === 'high-operating-temperature'),
  );
}

async function followProperty(
  of: Address,
  name: string,
  listener: (value: unknown) => void,
): Promise<void> {
  const bus = await openSystemBus();
  if (!bus) return;
  let told: unknown;
  const tell = async () => {
    const value = await bus.property(of, name);
    if (value === told) return; // another property changed
    told = value;
    listener(value);
  };
  try {
    await tell();
    const changes = { path: of.path, interface: PROPERTIES };
    await bus.onSignal(changes, 'PropertiesChanged', () => void tell().catch(() => {}));
  } catch {
    bus.close(); // a machine without that service
  }
}

/** Desktops answer under one of these names, each in a unit of its own. */
const IDLE_CLOCKS: readonly { at: Address; member: string; perSecond: number }[] = [
  {
    at: {
      destination: 'org.gnome.Mutter.IdleMonitor',
      path: '/org/gnome/Mutter/IdleMonitor/Core',
      interface: 'org.gnome.Mutter.IdleMonitor',
    },
    member: 'GetIdletime',
    perSecond: 1000,
  },
  {
    at: {
      destination: 'org.freedesktop.ScreenSaver',
      path: '/org/freedesktop/ScreenSaver',
      interface: 'org.freedesktop.ScreenSaver',
    },
    member: 'GetSessionIdleTime',
    perSecond: 1,
  },
];

/** Since the last key or move of the mouse, anywhere. Undefined where the system does not tell. */
export async function userIdleSeconds(): Promise<number | undefined> {
  const bus = await openDesktopBus();
  if (!bus) return undefined;
  try {
    for (const { at, member, perSecond } of IDLE_CLOCKS) {
      const [time] = await bus.call(at, member).catch(() => []);
      if (typeof time === 'number') return time / perSecond;
    }
    return undefined;
  } finally {
    bus.close();
  }
}
