// Which business figures there are, where they come from, and how a day's several sources make one value.

type Aggregation = 'sum' | 'priority';

/**
 * In the order of every list of figures. `sum`: sources add up, as the followers on two platforms.
 * `priority`: a rate, for which two sources contradict each other and the more trusted one wins.
 */
export const METRIC_AGGREGATION = {
  revenue: 'sum',
  mrr: 'sum',
  expenses: 'sum',
  profit: 'sum',
  cash: 'sum',
  ai_costs: 'sum',
  followers: 'sum',
  reach: 'sum',
  leads: 'sum',
  conversion: 'priority',
  customers: 'sum',
  active_users: 'sum',
  new_users: 'sum',
  retention: 'priority',
  feature_usage: 'sum',
  critical_bugs: 'sum',
} as const satisfies Readonly<Record<string, Aggregation>>;

export type MetricId = keyof typeof METRIC_AGGREGATION;

export const METRIC_IDS = Object.keys(METRIC_AGGREGATION) as readonly MetricId[];

/** Worked out at each read from these, and never stored. */
export const DERIVED_INPUTS = {
  profit: ['revenue', 'expenses', 'ai_costs'],
  conversion: ['customers', 'leads'],
} as const satisfies { readonly [Id in MetricId]?: readonly MetricId[] };

/**
 * How long a source that says nothing still counts with its last figure. `month`: totals of the month so far,
 * until the next one begins. `week`: levels, for seven days. All others count on their own day only.
 */
export const LASTING_FIGURES: { readonly [Id in MetricId]?: 'month' | 'week' } = {
  revenue: 'month',
  expenses: 'month',
  ai_costs: 'month',
  mrr: 'week',
  cash: 'week',
  followers: 'week',
  customers: 'week',
  active_users: 'week',
};

export type DerivedMetricId = keyof typeof DERIVED_INPUTS;
export type StorableMetricId = Exclude<MetricId, DerivedMetricId>;

/** The most trusted first: what a person corrected wins over everything. */
export const SOURCE_PRIORITY = [
  'manual',
  'computed',
  'stripe',
  'gumroad',
  'anthropic',
  'openai',
  'orvane-local',
  'brevo',
  'instagram',
  'tiktok',
] as const;

export type MetricSource = (typeof SOURCE_PRIORITY)[number];

/** Money in cents, rates as fractions; `date` is a UTC day. */
export interface MetricPoint {
  metricId: StorableMetricId;
  date: string;
  value: number;
  source: MetricSource;
}

export function isMetricId(value: unknown): value is MetricId {
  return typeof value === 'string' && Object.hasOwn(METRIC_AGGREGATION, value);
}

export function isDerivedMetricId(value: unknown): value is DerivedMetricId {
  return typeof value === 'string' && Object.hasOwn(DERIVED_INPUTS, value);
}

export function isStorableMetricId(value: unknown): value is StorableMetricId {
  return isMetricId(value) && !isDerivedMetricId(value);
}

export function isMetricSource(value: unknown): value is MetricSource {
  return SOURCE_PRIORITY.includes(value as MetricSource);
}
