// Everything that the hub shell puts together, in one list. A panel or service that exists gets a
// line of its own here, which takes precedence, and its stand-in is deleted:
//
//   export { createNoteReader } from '#features/notes/page/reader/reader.ts';

export { createInlinePrompt } from '#base/ui/inline-prompt.ts';
export { createCommandBar } from '#features/commands/page/bar.ts';
export {
  actionsCommandProvider,
  contextProvider,
  indexCategoriesProvider,
  layersProvider,
} from '#features/commands/page/providers.ts';
export { readUiContext } from '#features/commands/page/ui-context.ts';
export { createNewNoteToasts } from '#features/desktop/page/notices/new-notes.ts';
export { createRegistryBlockedBanner } from '#features/desktop/page/notices/registry-banner.ts';
export { showNotice } from '#features/desktop/page/notices/stack.ts';
export { createNodeInfoPanel } from '#features/graph/page/panels/info-panel.ts';
export { createNodeContextMenu } from '#features/graph/page/panels/node-menu.ts';
export { createStructureSuggestions } from '#features/graph/page/panels/suggestions.ts';
export { createVaultHub } from '#features/hub/page/hub.ts';
export { createSrStatusPanel } from '#features/learning/page/review-count.ts';
export { followTokenLimit } from '#features/models/page/token-budget.ts';
export { createNoteReader } from '#features/notes/page/reader/reader.ts';
export { createSplitNotes } from '#features/notes/page/split.ts';
export { openWriteHistory } from '#features/notes/page/write-history.ts';
export { openFilePreview } from '#features/preview/page/window.ts';
export { createSettingsPanel } from '#features/settings/page/panel.ts';
export { createFolderGallery } from '#features/tree/page/folder-gallery.ts';
export { createColorGroupsPanel } from '#features/tree/page/groups/panel.ts';
export { createPanelRegistry } from '#features/tree/page/tree-host.ts';
export { createVaultSwitcher } from '#features/universes/page/switcher.ts';
export { isKivoBlindPath as isNonSourcePath } from '#vault/common/paths/index-infra.ts';
export { bootNoteIndex } from '#vault/page/note-index/boot.ts';
export { createVaultOps } from '#vault/page/note-operations.ts';
export { detectOrganizationSystem } from '#vault/page/profile.ts';
export * from './stand-ins.ts';
