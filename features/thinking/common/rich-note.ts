// The form of a rich note, as models are told to write it.

export interface RichNoteForm {
  /** Opens the text, before the form itself. */
  heading: string;
  cluster: string;
  source: string;
  /** What the links of the header name. */
  links: string;
  why: string;
  how: string;
  connections: readonly string[];
  limits: readonly string[];
  rules: readonly string[];
}

export function richNoteForm(form: RichNoteForm): string {
  return `${form.heading}

\`\`\`markdown
---
tags: [tag1, tag2, tag3]
domain:
${`cluster: ${form.cluster}`.trimEnd()}
source: ${form.source}
links:
  - "[[${form.links}]]"
applicable: [domaine1, domaine2]
---

[Introduction narrative de 2 à 4 phrases : une anecdote, une métaphore forte ou un contraste. Pas un résumé.]

---

## 1. LE POURQUOI — [sous-titre]

[${form.why}]

---

## 2. LE COMMENT — [sous-titre]

[${form.how}]

### A. [Premier mécanisme]

### B. [Deuxième mécanisme]

### C. [Troisième mécanisme]

---

## 3. 🔗 Connexions Systémiques

${form.connections.join('\n')}

---

## 4. ⚠️ Contradictions, Limites et Cas Limites

${form.limits.join('\n')}
\`\`\`

Règles non négociables :
${form.rules.map((rule) => `- ${rule}`).join('\n')}`;
}
