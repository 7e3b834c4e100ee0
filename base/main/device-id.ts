// The id of this installation: random, and it says nothing about the machine or the person.

import { randomUUID } from 'node:crypto';
import { recordOf } from '../common/records.ts';
import { atomicWriteText } from './atomic-write.ts';
import { readJson } from './read-json.ts';
import { userDataPath } from './user-data.ts';

const UUID_V4 = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

let deviceId: Promise<string> | undefined;

/** Read once, or drawn and kept; when it cannot be kept it lasts for this run. */
export function getDeviceId(): Promise<string> {
  deviceId ??= readDeviceId().then((known) => known ?? createDeviceId());
  return deviceId;
}

async function readDeviceId(): Promise<string | undefined> {
  const { deviceId } = recordOf(await readJson(userDataPath('device.json')));
  const id = String(deviceId).trim();
  return UUID_V4.test(id) ? id : undefined;
}

async function createDeviceId(): Promise<string> {
  const id = randomUUID();
  try {
    await atomicWriteText(
      userDataPath('device.json'),
      JSON.stringify({ version: 1, deviceId: id }),
    );
  } catch (error) {
    console.warn('[orvane][device-id] écriture impossible — identité de session :', error);
  }
  return id;
}
