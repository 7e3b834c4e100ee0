// What the model that answered is asked to mend.

import type { Language } from '#contract/texts/languages.ts';
import { kivoText } from '../kivo-text.ts';
import type { ScopeItem } from '../request/scope-item.ts';
import type { CitationFix } from './evidence.ts';
import type { Remedy } from './verdicts.ts';

export interface CompletionPlan {
  /** `patch` corrects sentences, `complement` adds sections. */
  mode: 'rewrite' | 'patch' | 'complement';
  missing: readonly ScopeItem[];
  thin: readonly ScopeItem[];
  premise: Extract<Remedy, { kind: 'premise' }> | null;
  fixes: readonly CitationFix[];
}

const THIN_SECTION_WORDS = 50;

export function planCompletion(remedies: readonly Remedy[]): CompletionPlan {
  const named = new Set<string>();
  const points: Record<'missing' | 'thin', ScopeItem[]> = { missing: [], thin: [] };
  const fixes = new Map<string, CitationFix>();
  for (const remedy of remedies) {
    if (remedy.kind === 'missing' || remedy.kind === 'thin') {
      for (const item of remedy.items) {
        const label = item.label.toLowerCase();
        if (!named.has(label)) points[remedy.kind].push(item);
        named.add(label);
      }
    } else if (remedy.kind === 'citation') {
      for (const fix of remedy.fixes) {
        if (!fixes.has(fix.sentence)) fixes.set(fix.sentence, fix);
      }
    }
  }
  const isForeign = remedies.some(({ kind }) => kind === 'language');
  return {
    mode: isForeign ? 'rewrite' : fixes.size > 0 ? 'patch' : 'complement',
    ...points,
    premise: remedies.find((remedy) => remedy.kind === 'premise') ?? null,
    fixes: [...fixes.values()],
  };
}

export function completionPrompt(answer: string, plan: CompletionPlan, lang: Language): string {
  const { mode, missing, thin, premise, fixes } = plan;
  const say = (key: string, values?: Record<string, string | number>) =>
    kivoText(lang, `kivoContract.complete.${key}`, values);
  const quoted = (items: readonly ScopeItem[]) =>
    items.map(({ label }) => `« ${label} »`).join(', ');
  const hasMore = premise !== null || missing.length > 0 || thin.length > 0;
  const lines = [
    ...[say('answerHead'), answer.trim(), ''],
    ...(mode === 'rewrite' ? [say('rewrite')] : []),
    ...(fixes.length > 0 ? [say(mode === 'rewrite' ? 'fixAlso' : 'fixHead')] : []),
    ...fixes.map(({ kind, title, quote = '', sentence }, index) => {
      const fault = say(kind === 'quote' ? 'fixQuote' : 'fixOutside', { quote, title });
      return `${index + 1}. « ${sentence} » — ${fault}`;
    }),
    ...(mode === 'patch' && hasMore ? [say('fixThen')] : []),
  ];
  if (premise) {
    const { claim } = premise;
    const said = premise.found.join(', ');
    lines.push(say('premise', { claim, found: said && say('premiseFound', { found: said }) }));
  }
  if (missing.length > 0) lines.push(say('missing', { items: quoted(missing) }));
  if (thin.length > 0) {
    lines.push(say('thin', { items: quoted(thin), words: THIN_SECTION_WORDS }));
  }
  if (mode !== 'rewrite') lines.push(say('only'));
  return lines.join('\n');
}
