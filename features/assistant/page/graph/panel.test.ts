import { Scene } from 'three';
import { expect, onTestFinished, test } from 'vitest';
import { appActivity } from '#features/models/page/activity/store.ts';
import { type KivoPanelOptions, mountKivoPanel } from './panel.ts';

test('a failure is over for the whole page once its panel is closed', async () => {
  const universe = {
    scene: new Scene(),
    state: { selectedId: null },
    nodeById: new Map(),
    meshes: new Map(),
    adjacency: new Map(),
    selectNode: () => {},
  };
  const panel = mountKivoPanel({
    universe: universe as unknown as KivoPanelOptions['universe'],
    makersFor: () => expect.unreachable(),
    showUniverse: () => {},
    openSettings: () => {},
  });
  onTestFinished(panel.dispose);
  await panel.runAction('global-analyze'); // there is no model
  expect(document.querySelector('#kivo-retry')).not.toBeNull();
  expect(appActivity.get().phase).toBe('error');
  document.querySelector<HTMLElement>('#kivo-close')!.click();
  expect(appActivity.get().phase).toBe('idle');
});
