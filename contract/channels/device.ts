// What Orvane may spend on this machine, and why.

export type DeviceTier = 'light' | 'standard' | 'strong';
export type ThermalState = 'unknown' | 'nominal' | 'fair' | 'serious' | 'critical';
/** The user's choice: `auto` follows the machine. */
export type PerformanceMode = 'auto' | 'economy' | 'max';

export interface DeviceProfile {
  tier: DeviceTier;
  /** Short tokens such as "ram<=8", in the order in which they were found. */
  reasons: string[];
  onBattery: boolean;
  thermal: ThermalState;
}

export interface PublishedProfile extends DeviceProfile {
  mode: PerformanceMode;
}

export interface DeviceChannels {
  'device:profile': () => PublishedProfile;
}

export interface DeviceEvents {
  'device:profileChanged': PublishedProfile;
}
