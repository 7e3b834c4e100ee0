// The bus on which Linux desktops offer their services: notifications, icons beside the clock.

import { join } from 'node:path';

/** Values travel with their type: a variant is `[signature, value]`, a record a list of pairs. */
export type Variant = [signature: string, value: unknown];

export interface Address {
  destination: string;
  path: string;
  interface: string;
}

/** What an exported object offers, by the names and signatures of the bus. */
export interface InterfaceSketch {
  name: string;
  methods: Record<string, [takes: string, gives: string]>;
  signals: Record<string, [signature: string]>;
  properties: Record<string, string>;
}

export interface DesktopBus {
  /** The values that the service answers. Rejects when it refuses, or does not exist. */
  call(to: Address, member: string, signature?: string, ...body: unknown[]): Promise<unknown[]>;
  /** Rejects as a call does. */
  property(of: Address, name: string): Promise<unknown>;
  onSignal(from: Omit<Address, 'destination'>, member: string, listener: Listener): Promise<void>;
  export(path: string, sketch: InterfaceSketch, object: object): void;
  signal(path: string, name: string, member: string, signature: string, ...body: unknown[]): void;
  close(): void;
}

type Listener = (body: unknown[]) => void;

export const PROPERTIES = 'org.freedesktop.DBus.Properties';

/** Undefined on a machine without a desktop session. */
export async function openDesktopBus(): Promise<DesktopBus | undefined> {
  if (process.platform !== 'linux') return undefined;
  const runtime = process.env.XDG_RUNTIME_DIR;
  const usual = runtime && `unix:path=${join(runtime, 'bus')}`;
  return open(process.env.DBUS_SESSION_BUS_ADDRESS || usual);
}

/** The bus of the whole machine, on which its power and hardware are told. */
export async function openSystemBus(): Promise<DesktopBus | undefined> {
  if (process.platform !== 'linux') return undefined;
  return open(process.env.DBUS_SYSTEM_BUS_ADDRESS || 'unix:path=/var/run/dbus/system_bus_socket');
}

async function open(busAddress: string | undefined): Promise<DesktopBus | undefined> {
  if (!busAddress) return undefined;
  try {
    const library = (await import('@homebridge/dbus-native')) as unknown as Library;
    const bus = library.sessionBus({ busAddress });
    await new Promise((resolve, reject) => {
      bus.connection.once('connect', resolve);
      bus.connection.once('error', reject);
      bus.connection.once('end', () => reject(new Error('The desktop refuses')));
    });
    bus.connection.on('error', () => {}); // the session ends; calls fail by themselves
    bus.connection.stream.unref();
    return wrap(bus);
  } catch {
    return undefined;
  }
}

function wrap(bus: LibraryBus): DesktopBus {
  const call: DesktopBus['call'] = (to, member, signature, ...body) =>
    new Promise((resolve, reject) => {
      const message = signature ? { ...to, member, signature, body } : { ...to, member };
      bus.invoke(message, (error, ...values) => {
        if (error) reject(new Error(`${error.name ?? member}: ${error.message}`));
        else resolve(values);
      });
    });
  return {
    call,
    async property(of, name) {
      const [variant] = await call(
        { ...of, interface: PROPERTIES },
        'Get',
        'ss',
        of.interface,
        name,
      );
      return (variant as [type: unknown, values: unknown[]])[1][0];
    },
    async onSignal(from, member, listener) {
      const rule = `type='signal',interface='${from.interface}',member='${member}'`;
      bus.signals.on(bus.mangle(from.path, from.interface, member), listener);
      await new Promise((resolve) => bus.addMatch(rule, resolve));
    },
    export: (path, sketch, object) => bus.exportInterface(object, path, sketch),
    signal: (path, name, member, signature, ...body) =>
      bus.sendSignal(path, name, member, signature, body),
    close: () => void bus.connection.end(),
  };
}

/** What we use of the library, whose own types leave most of it out. */
interface Library {
  sessionBus(options: { busAddress: string }): LibraryBus;
}

interface LibraryBus {
  connection: NodeJS.EventEmitter & { end(): void; stream: { unref(): void } };
  signals: NodeJS.EventEmitter;
  invoke(
    message: object,
    callback: (error: { name?: string; message: string } | null, ...values: unknown[]) => void,
  ): void;
  mangle(path: string, name: string, member: string): string;
  addMatch(rule: string, callback: (error: unknown) => void): void;
  exportInterface(object: object, path: string, sketch: InterfaceSketch): void;
  sendSignal(path: string, name: string, member: string, signature: string, body: unknown[]): void;
}
