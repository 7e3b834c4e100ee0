// Every typed channel and push event, by name. A family types its own in a file beside this one.

import type { AppChannels, AppEvents } from './app.ts';
import type { ClientChannels, ClientEvents } from './clients.ts';
import type { CockpitChannels, CockpitEvents } from './cockpit.ts';
import type { DesktopChannels } from './desktop.ts';
import type { DeviceChannels, DeviceEvents } from './device.ts';
import type { DigestChannels } from './digest.ts';
import type { FicheChannels } from './fiche.ts';
import type { GraphChannels, GraphEvents } from './graph.ts';
import type { HostedSiteChannels } from './hosted-sites.ts';
import type { IdentityChannels } from './identity.ts';
import type { KivoChannels } from './kivo.ts';
import type { LearningChannels } from './learning.ts';
import type { LlmChannels, LlmEvents } from './llm.ts';
import type { MemoryChannels } from './memory.ts';
import type { OcrChannels } from './ocr.ts';
import type { ProposalJournalChannels } from './proposal-journal.ts';
import type { PublishChannels } from './publish.ts';
import type { RegistryChannels, RegistryEvents } from './registry.ts';
import type { SearchChannels } from './search.ts';
import type { SemanticChannels } from './semantic.ts';
import type { SettingsChannels, SettingsEvents } from './settings.ts';
import type { ThemeChannels } from './themes.ts';
import type { TreeChannels } from './tree.ts';
import type { UniverseChannels, UniverseEvents } from './universe.ts';
import type { VaultChannels, VaultEvents } from './vault.ts';
import type { VaultFileChannels } from './vault-files.ts';
import type { VaultScanChannels } from './vault-scans.ts';
import type { WebChannels } from './web.ts';

export interface Channels
  extends AppChannels,
    ClientChannels,
    CockpitChannels,
    DeviceChannels,
    DesktopChannels,
    FicheChannels,
    DigestChannels,
    GraphChannels,
    HostedSiteChannels,
    IdentityChannels,
    KivoChannels,
    LearningChannels,
    LlmChannels,
    MemoryChannels,
    OcrChannels,
    ProposalJournalChannels,
    PublishChannels,
    RegistryChannels,
    SearchChannels,
    SemanticChannels,
    SettingsChannels,
    ThemeChannels,
    TreeChannels,
    UniverseChannels,
    VaultChannels,
    VaultFileChannels,
    VaultScanChannels,
    WebChannels {}

export interface PushEvents
  extends AppEvents,
    ClientEvents,
    CockpitEvents,
    DeviceEvents,
    GraphEvents,
    LlmEvents,
    RegistryEvents,
    SettingsEvents,
    UniverseEvents,
    VaultEvents {}

/** A channel that no family has typed yet takes and answers anything. */
export type ChannelCall<Channel extends string> = Channel extends keyof Channels
  ? Channels[Channel]
  : (...args: unknown[]) => unknown;

export type EventPayload<Event extends string> = Event extends keyof PushEvents
  ? PushEvents[Event]
  : unknown;
