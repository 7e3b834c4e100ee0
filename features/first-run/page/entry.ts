// The first line of the small first window.

import { bootOnboardingWindow } from './boot.ts';

bootOnboardingWindow().catch((error) => {
  console.error('[onboarding-window] échec du démarrage', error);
  document.body.textContent = String(error); // better than an empty window
});
