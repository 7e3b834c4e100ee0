// What a request asks for, and which facts of the vault such a thing needs.

import { includesCue } from '#base/common/prose/fold.ts';
import { foldLetters } from '#base/common/prose/letters.ts';
import { isCodeRequest, isPageRequest } from '../request/artifact-kind.ts';

export interface Need {
  key: NeedKey;
  /** 0 to 1. */
  weight: number;
  /** Folded words by which a note shows that it covers the need. */
  cues: readonly string[];
}

export interface RequestProfile {
  kind: DeliverableKind;
  needs: readonly Need[];
  /** The rule that decided. */
  why: string;
}

export const STRONG_NEED_WEIGHT = 0.8;

const NEED_CUES = {
  'product-identity': list(`
    product, produit, offer, offre, positioning, positionnement, pitch, mission, vision, identity,
    identite`),
  pricing: list(`
    price, prix, pricing, tarif, tarifs, tarifaire, tarification, cost, cout, plan, subscription,
    abonnement`),
  audience: list(`
    audience, cible, persona, client, clients, customer, customers, user, users, utilisateur,
    utilisateurs, segment, market, marche`),
  'art-direction': list(`
    style, design, moodboard, direction artistique, art direction, palette, branding,
    visual identity, identite visuelle`),
  proof: list(`
    testimonial, testimonials, temoignage, temoignages, proof, preuve, preuves, case study,
    etude de cas, review, reviews, avis, reference, references`),
  'visual-assets': list(`
    image, images, photo, photos, logo, illustration, screenshot, capture, visuel, asset, media`),
  roadmap: list(`
    roadmap, planning, milestone, milestones, jalon, jalons, etape, etapes, timeline, calendrier`),
  decisions: list('decision, decisions, choix, arbitrage, arbitrages, tranche, verdict'),
} as const;

type NeedKey = keyof typeof NEED_CUES;
type Weights = Partial<Record<NeedKey, number>>;

/** In the order in which the needs count. */
const NEEDS_BY_KIND = {
  site: {
    'product-identity': 1,
    pricing: 0.9,
    audience: 0.8,
    'art-direction': 0.8,
    'visual-assets': 0.7,
    proof: 0.6,
  },
  landing: {
    'product-identity': 1,
    'art-direction': 0.9,
    'visual-assets': 0.8,
    pricing: 0.8,
    proof: 0.7,
    audience: 0.7,
  },
  pricing: {
    pricing: 1,
    'product-identity': 0.9,
    audience: 0.8,
    'art-direction': 0.8,
    proof: 0.7,
    'visual-assets': 0.5,
  },
  dashboard: { decisions: 1, roadmap: 0.6, 'product-identity': 0.5, audience: 0.4 },
  'one-pager': { 'product-identity': 1, audience: 0.8, pricing: 0.7, proof: 0.7 },
  guide: { audience: 0.9, 'product-identity': 0.6, roadmap: 0.5, decisions: 0.4 },
  report: { decisions: 1, roadmap: 0.7, proof: 0.6, audience: 0.4 },
  deck: { 'product-identity': 0.9, audience: 0.8, 'art-direction': 0.7, proof: 0.7, pricing: 0.5 },
  code: {},
  answer: {},
} satisfies Record<string, Weights>;

export type DeliverableKind = keyof typeof NEEDS_BY_KIND;

/** The first that fits; a page of no special kind is a site. */
const KIND_WORDS: readonly [DeliverableKind, readonly string[]][] = [
  ['dashboard', list('dashboard, tableau de bord')],
  ['landing', list('landing page, landing')],
  [
    'one-pager',
    list('one-pager, one pager, onepager, executive summary, resume executif, resume executive'),
  ],
  ['deck', list('deck, slides, presentation, diaporama, pitch deck')],
  ['report', list('report, rapport, bilan, analyse')],
  [
    'guide',
    list("guide, tutorial, tutoriel, cheat sheet, how-to, how to, mode d'emploi, mode demploi"),
  ],
  [
    'pricing',
    list(`
      pricing, prix, tarif, tarifs, tarifaire, grille tarifaire, price list, offre, offres, forfait,
      forfaits, abonnement, abonnements`),
  ],
];

const SITE_WORDS = list('site, website, homepage, accueil, portfolio, brochure, flyer');

/** "Un deck produit" asks for one, without a verb. */
const HEADED_NOUNS = new Set(
  list(`
    page, site, website, webpage, homepage, dashboard, landing, one-pager, onepager, deck, slides,
    diaporama, comparatif, comparison, infographie, infographic, moodboard, maquette, mockup,
    wireframe, portfolio, brochure, affiche, poster, flyer, newsletter, cv`),
);

export function requestProfile(query: string): RequestProfile {
  const folded = foldLetters(query);
  const made = KIND_WORDS.find(([, words]) => includesCue(folded, words))?.[0] ?? 'site';
  if (isPageRequest(query)) {
    const profile = profileOf(made, `creation-intent:${made}`);
    return isAboutSubject(folded) ? { ...profile, needs: [] } : profile;
  }
  if (isCodeRequest(query)) return profileOf('code', 'code-intent');
  if (isHeadedRequest(folded)) return profileOf(made, `headed-artifact:${made}`);
  return profileOf('answer', 'no-creation-no-code');
}

export function isStrong({ weight }: Need): boolean {
  return weight >= STRONG_NEED_WEIGHT;
}

/** "A page on sleep" needs neither prices nor customers; a site, or a page for an offer, does. */
function isAboutSubject(folded: string): boolean {
  const isNamed = KIND_WORDS.some(([, words]) => includesCue(folded, words));
  const sells = [SITE_WORDS, ...Object.values(NEED_CUES)].some((cues) => includesCue(folded, cues));
  return !isNamed && !sells;
}

function profileOf(kind: DeliverableKind, why: string): RequestProfile {
  const weights = Object.entries(NEEDS_BY_KIND[kind]) as [NeedKey, number][];
  const needs = weights.map(([key, weight]) => ({ key, weight, cues: NEED_CUES[key] }));
  return { kind, needs, why };
}

function isHeadedRequest(folded: string): boolean {
  const words = folded.split(/[^a-z0-9-]+/).filter(Boolean);
  if (folded.includes('?') || words.length < 2 || words.length > 6) return false;
  const [first, second] = words;
  if (!['un', 'une', 'a', 'an'].includes(first!)) return HEADED_NOUNS.has(first!);
  return words.length > 2 && HEADED_NOUNS.has(second!);
}

function list(text: string): readonly string[] {
  return text.trim().split(/,\s+/);
}
