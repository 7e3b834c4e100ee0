// Figures as people write them: "1 200" and "1,200" are one number, "0,125" is less than one.

/** Takes out what stands between groups of three digits. */
export function joinDigitGroups(text: string): string {
  return text
    .replace(/(?<![\d.,])[1-9]\d{0,2}(?:[^\S\n]\d{3}|['’]\d{3})+(?!\d)/g, (number) =>
      number.replace(/\D/g, ''),
    )
    .replace(/(?<![\d.,])[1-9]\d{0,2}(?:,\d{3})+(?!\d)/g, (number) => number.replaceAll(',', ''));
}
