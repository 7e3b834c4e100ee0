// The first lines of a published site.

import { startWebReader } from './boot.ts';

void startWebReader();
