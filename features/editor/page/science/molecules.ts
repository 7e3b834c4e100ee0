// Molecules by their names: how each is drawn and how it is written.

import { foldLetters } from '#base/common/prose/letters.ts';
import type { Language } from '#contract/texts/languages.ts';
import { hasWordFrom } from './word-start.ts';

/** SMILES, formula and names in French, English and Spanish, the usual one first. */
const MOLECULES = [
  ['O', 'H2O', 'eau', 'water', 'agua'],
  ['O=O', 'O2', 'dioxygène, oxygène', 'oxygen, dioxygen', 'oxígeno'],
  ['N#N', 'N2', 'diazote, azote', 'nitrogen', 'nitrógeno'],
  ['[H][H]', 'H2', 'dihydrogène, hydrogène', 'hydrogen', 'hidrógeno'],
  ['O=C=O', 'CO2', 'dioxyde de carbone, gaz carbonique', 'carbon dioxide', 'dióxido de carbono'],
  ['[C-]#[O+]', 'CO', 'monoxyde de carbone', 'carbon monoxide', 'monóxido de carbono'],
  ['[O-][O+]=O', 'O3', 'ozone', 'ozone', 'ozono'],
  [
    'OO',
    'H2O2',
    "peroxyde d'hydrogène, eau oxygénée",
    'hydrogen peroxide',
    'peróxido de hidrógeno, agua oxigenada',
  ],
  ['N', 'NH3', 'ammoniac', 'ammonia', 'amoníaco'],
  [
    'Cl',
    'HCl',
    'acide chlorhydrique, chlorure d’hydrogène',
    'hydrochloric acid, hydrogen chloride',
    'ácido clorhídrico',
  ],
  [
    '[Na+].[Cl-]',
    'NaCl',
    'chlorure de sodium, sel',
    'sodium chloride, salt',
    'cloruro de sodio, sal',
  ],
  [
    '[Na+].[OH-]',
    'NaOH',
    'hydroxyde de sodium, soude',
    'sodium hydroxide, caustic soda',
    'hidróxido de sodio, sosa',
  ],
  ['OS(=O)(=O)O', 'H2SO4', 'acide sulfurique', 'sulfuric acid', 'ácido sulfúrico'],
  ['O[N+](=O)[O-]', 'HNO3', 'acide nitrique', 'nitric acid', 'ácido nítrico'],
  ['OC(=O)O', 'H2CO3', 'acide carbonique', 'carbonic acid', 'ácido carbónico'],
  ['C', 'CH4', 'méthane', 'methane', 'metano'],
  ['CC', 'C2H6', 'éthane', 'ethane', 'etano'],
  ['CCC', 'C3H8', 'propane', 'propane', 'propano'],
  ['CCCC', 'C4H10', 'butane', 'butane', 'butano'],
  ['C=C', 'C2H4', 'éthylène, éthène', 'ethylene, ethene', 'etileno, eteno'],
  ['C#C', 'C2H2', 'acétylène, éthyne', 'acetylene, ethyne', 'acetileno, etino'],
  ['C1CCCCC1', 'C6H12', 'cyclohexane', 'cyclohexane', 'ciclohexano'],
  ['c1ccccc1', 'C6H6', 'benzène', 'benzene', 'benceno'],
  ['Cc1ccccc1', 'C7H8', 'toluène', 'toluene', 'tolueno'],
  ['Oc1ccccc1', 'C6H6O', 'phénol', 'phenol', 'fenol'],
  ['c1ccc2ccccc2c1', 'C10H8', 'naphtalène', 'naphthalene', 'naftaleno'],
  ['CO', 'CH3OH', 'méthanol', 'methanol', 'metanol'],
  ['CCO', 'C2H5OH', 'éthanol, alcool', 'ethanol, alcohol', 'etanol, alcohol'],
  ['C=O', 'CH2O', 'méthanal, formaldéhyde', 'formaldehyde, methanal', 'formaldehído, metanal'],
  ['CC(=O)C', 'C3H6O', 'acétone, propanone', 'acetone, propanone', 'acetona, propanona'],
  [
    'CC(=O)O',
    'CH3COOH',
    'acide acétique, acide éthanoïque',
    'acetic acid, ethanoic acid',
    'ácido acético',
  ],
  ['OC=O', 'HCOOH', 'acide formique, acide méthanoïque', 'formic acid', 'ácido fórmico'],
  ['CC(O)C(=O)O', 'C3H6O3', 'acide lactique', 'lactic acid', 'ácido láctico'],
  ['OC(=O)CC(O)(CC(=O)O)C(=O)O', 'C6H8O7', 'acide citrique', 'citric acid', 'ácido cítrico'],
  ['NC(=O)N', 'CH4N2O', 'urée', 'urea', 'urea'],
  ['OC[C@H]1OC(O)[C@H](O)[C@@H](O)[C@@H]1O', 'C6H12O6', 'glucose', 'glucose', 'glucosa'],
  ['OC[C@H]1O[C@@H](O)[C@@H](O)[C@@H]1O', 'C5H10O5', 'ribose', 'ribose', 'ribosa'],
  ['NCC(=O)O', 'C2H5NO2', 'glycine', 'glycine', 'glicina'],
  ['C[C@H](N)C(=O)O', 'C3H7NO2', 'alanine', 'alanine', 'alanina'],
  ['Nc1ncnc2[nH]cnc12', 'C5H5N5', 'adénine', 'adenine', 'adenina'],
  ['Nc1nc2[nH]cnc2c(=O)[nH]1', 'C5H5N5O', 'guanine', 'guanine', 'guanina'],
  ['Nc1cc[nH]c(=O)n1', 'C4H5N3O', 'cytosine', 'cytosine', 'citosina'],
  ['Cc1c[nH]c(=O)[nH]c1=O', 'C5H6N2O2', 'thymine', 'thymine', 'timina'],
  ['O=c1cc[nH]c(=O)[nH]1', 'C4H4N2O2', 'uracile', 'uracil', 'uracilo'],
  ['CN1C=NC2=C1C(=O)N(C(=O)N2C)C', 'C8H10N4O2', 'caféine', 'caffeine', 'cafeína'],
  [
    'CC(=O)OC1=CC=CC=C1C(=O)O',
    'C9H8O4',
    'aspirine, acide acétylsalicylique',
    'aspirin, acetylsalicylic acid',
    'aspirina, ácido acetilsalicílico',
  ],
  ['CC(=O)NC1=CC=C(C=C1)O', 'C8H9NO2', 'paracétamol', 'paracetamol, acetaminophen', 'paracetamol'],
  ['CC(C)CC1=CC=C(C=C1)C(C)C(=O)O', 'C13H18O2', 'ibuprofène', 'ibuprofen', 'ibuprofeno'],
  ['CN1CCC[C@H]1c1cccnc1', 'C10H14N2', 'nicotine', 'nicotine', 'nicotina'],
  ['NCCc1ccc(O)c(O)c1', 'C8H11NO2', 'dopamine', 'dopamine', 'dopamina'],
  ['NCCc1c[nH]c2ccc(O)cc12', 'C10H12N2O', 'sérotonine', 'serotonin', 'serotonina'],
  [
    'CNC[C@H](O)c1ccc(O)c(O)c1',
    'C9H13NO3',
    'adrénaline, épinéphrine',
    'adrenaline, epinephrine',
    'adrenalina, epinefrina',
  ],
  [
    'OC[C@H](O)[C@H]1OC(=O)C(O)=C1O',
    'C6H8O6',
    'vitamine C, acide ascorbique',
    'vitamin C, ascorbic acid',
    'vitamina C, ácido ascórbico',
  ],
] as const;

export interface FoundMolecule {
  smiles: string;
  formula: string;
  /** As it is called in the language of the search. */
  name: string;
}

/** Molecules called so in any language; first those whose own name begins that way. */
export function searchMolecules(text: string, language: Language): FoundMolecule[] {
  const query = foldLetters(text.trim());
  if (query.length < 2) return [];
  const found = MOLECULES.flatMap(([smiles, formula, ...names]) => {
    const [fr = [], en = [], es = []] = names.map((list) => list.split(', '));
    const own = { fr, en, es }[language];
    const match = [...own, ...fr, ...en, ...es].find((name) =>
      hasWordFrom(foldLetters(name), query),
    );
    if (match === undefined) return [];
    const same = own.find((name) => foldLetters(name) === foldLetters(match));
    return { smiles, formula, name: same ?? own[0] ?? match };
  });
  const begins = ({ name }: FoundMolecule) => foldLetters(name).startsWith(query);
  return [...found.filter(begins), ...found.filter((molecule) => !begins(molecule))];
}
