// Every outside service that people can connect.

import { registerMetricConnectorsHandlers } from '../metric-connectors.ts';
import type { Clock, UpsertMetrics } from '../metrics.ts';
import { createAiCostReader } from './ai-costs.ts';
import { registerEventkitHandlers } from './eventkit.ts';
import { registerGmailHandlers } from './gmail.ts';
import { registerGoogleCalendarHandlers } from './google-calendar.ts';
import { registerGumroadHandlers } from './gumroad.ts';
import { registerInstagramHandlers } from './instagram.ts';
import { SERVICES, type Services } from './services.ts';
import { registerStripeHandlers } from './stripe.ts';
import { registerTiktokHandlers } from './tiktok.ts';

/** Returns what the start calls once its window stands: figures that are old by then are read anew. */
export function registerConnectorHandlers(
  upsert: UpsertMetrics,
  { services = SERVICES, now = Date.now }: { services?: Services; now?: Clock } = {},
): () => Promise<void> {
  registerGoogleCalendarHandlers(services, now);
  registerEventkitHandlers();
  registerGmailHandlers(services, now);
  const figures = {
    gumroad: registerGumroadHandlers(services, upsert, now),
    stripe: registerStripeHandlers(services, upsert, now),
    aiCosts: createAiCostReader(services, upsert, now),
    instagram: registerInstagramHandlers(services, upsert, now),
    tiktok: registerTiktokHandlers(services, upsert, now),
  };
  return registerMetricConnectorsHandlers(figures, upsert, now);
}
