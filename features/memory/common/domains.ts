// The eight facets of a person that the assistant keeps notes on, each in a file of its own.

import { parseRecord } from '#base/common/parse-json.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import { recordOf, textOf } from '#base/common/records.ts';
import { type IdentityMeta, readIdentityMeta } from './identity.ts';
import { DOMAIN_REJECTED_MAX } from './profile-lines.ts';

export const DOMAINS_DIR = '.orvane/domains';
const DOMAIN_SCHEMA_VERSION = 2;
const DOMAIN_MAX_CHARS = 800;

/** The keywords alone decide which requests evoke a domain. */
export const DEFAULT_DOMAINS = [
  domain('style', 'Style', 'style, format, design, mise en page, police, couleur, layout, visuel'),
  domain(
    'tastes',
    'Goûts',
    'musique, film, art, esthetique, esthétique, gout, goût, lecture, livre, serie, série, jeu',
  ),
  domain(
    'needs',
    'Besoins',
    'besoin, bloque, bloqué, friction, manque, difficile, probleme, problème, aide',
  ),
  domain('goals', 'Objectifs', 'objectif, projet, construire, lancer, roadmap, cible, but'),
  domain('routines', 'Routines', 'routine, matin, rituel, habitude, horaire, quotidien, workflow'),
  domain('domain', 'Domaine', 'metier, métier, secteur, client, profession, expertise, industrie'),
  domain(
    'comms',
    'Communication',
    'ton, langue, reponse, réponse, communication, formule, message',
  ),
  domain('tools', 'Outils', 'outil, logiciel, plateforme, service, extension, stack'),
] as const;

export type DomainSlug = (typeof DEFAULT_DOMAINS)[number]['slug'];

export interface DomainFile {
  version: typeof DOMAIN_SCHEMA_VERSION;
  domain: DomainSlug;
  title: string;
  content: string;
  meta: DomainMeta;
}

export interface DomainMeta extends IdentityMeta {
  /** From 0 to 1 where the application wrote it. */
  confidence: number;
}

export function isDomainSlug(value: unknown): value is DomainSlug {
  return DEFAULT_DOMAINS.some(({ slug }) => slug === value);
}

export function domainTitle(slug: string): string {
  return DEFAULT_DOMAINS.find((domain) => domain.slug === slug)?.title ?? slug;
}

/** Null counts as no file. */
export function parseDomainFile(raw: string): DomainFile | null {
  const { domain, title, content, meta } = parseRecord(raw) ?? {};
  if (!isDomainSlug(domain)) return null;
  const file = makeDomainFile(domain, textOf(content), readDomainMeta(meta));
  return { ...file, title: textOf(title) || file.title };
}

export function makeDomainFile(domain: DomainSlug, content: string, meta: DomainMeta): DomainFile {
  return {
    version: DOMAIN_SCHEMA_VERSION,
    domain,
    title: domainTitle(domain),
    content: clampDomainContent(content).content,
    meta,
  };
}

export function emptyDomainMeta(): DomainMeta {
  return readDomainMeta({});
}

/** With only what is sound in `meta`, of a file or of a page. */
export function readDomainMeta(meta: unknown): DomainMeta {
  const { confidence } = recordOf(meta);
  const { rejected, ...counts } = readIdentityMeta(meta);
  return {
    ...counts,
    confidence: Number.isFinite(confidence) ? (confidence as number) : 0,
    rejected: rejected.slice(-DOMAIN_REJECTED_MAX),
  };
}

export function clampDomainContent(content: string): { content: string; truncated: boolean } {
  return {
    content: cutText(content, DOMAIN_MAX_CHARS),
    truncated: content.length > DOMAIN_MAX_CHARS,
  };
}

function domain<const Slug extends string>(slug: Slug, title: string, keywords: string) {
  return { slug, title, keywords: keywords.split(', ') };
}
