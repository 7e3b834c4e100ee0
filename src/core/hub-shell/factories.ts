// Everything that the hub shell puts together, in one list. A panel or service that exists gets a
// line of its own here, which takes precedence, and its stand-in is deleted:
//
//   export { createNoteReader } from '../../panels/note/reader.ts';

export { isKivoBlindPath as isNonSourcePath } from '../../../common/paths/index-infra.ts';
export { createCommandBar } from '../../agent/cmdbar/bar.ts';
export {
  actionsCommandProvider,
  contextProvider,
  indexCategoriesProvider,
  layersProvider,
} from '../../agent/cmdbar/providers.ts';
export { readUiContext } from '../../agent/cmdbar/ui-context.ts';
export { createFolderGallery } from '../../panels/folder-gallery.ts';
export { createNodeInfoPanel } from '../../panels/graph/info-panel.ts';
export { createNodeContextMenu } from '../../panels/graph/node-menu.ts';
export { createSrStatusPanel } from '../../panels/graph/review-count.ts';
export { createStructureSuggestions } from '../../panels/graph/suggestions.ts';
export { createColorGroupsPanel } from '../../panels/groups/panel.ts';
export { createVaultHub } from '../../panels/hub/hub.ts';
export { createVaultOps } from '../../panels/note-operations.ts';
export { createNewNoteToasts } from '../../panels/notices/new-notes.ts';
export { createRegistryBlockedBanner } from '../../panels/notices/registry-banner.ts';
export { showNotice } from '../../panels/notices/stack.ts';
export { createSplitNotes } from '../../panels/panes/split.ts';
export { openFilePreview } from '../../panels/preview/window.ts';
export { createNoteReader } from '../../panels/reader/reader.ts';
export { openWriteHistory } from '../../panels/reader/write-history.ts';
export { createPanelRegistry } from '../../panels/registry.ts';
export { createSettingsPanel } from '../../panels/settings/panel.ts';
export { createVaultSwitcher } from '../../panels/vault-switcher/switcher.ts';
export { createInlinePrompt } from '../inline-prompt.ts';
export { bootNoteIndex } from '../note-index-boot.ts';
export { detectOrganizationSystem } from '../profile.ts';
export * from './stand-ins.ts';
