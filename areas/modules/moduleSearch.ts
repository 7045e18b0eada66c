/*
 * Finds modules by text and ranks them by where the text matches. Query and module texts are
 * normalised in the same way, then the score table is tried from the top.
 */
import type { ServiceModuleDefinition } from './serviceModules';

/**
 * Null and undefined become an empty string. ' BROVIK   Manager' becomes 'brovik manager', so case
 * and extra spaces don't matter.
 */
export const normalizeSearchText = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .toLowerCase()
    .replace(/\s+/g, ' ');

/**
 * Holds texts that are already normalised; the rules compare them as they are.
 */
interface SearchTexts {
  name: string;
  subtitle: string;
  description: string;
  terms: string[];
}

/** The first match gives the score. */
const scores: [score: number, applies: (texts: SearchTexts, query: string) => boolean][] = [
  [1000, ({ name }, query) => name === query],
  [900, ({ name }, query) => name.startsWith(query)],
  [850, ({ terms }, query) => terms.includes(query)],
  [750, ({ terms }, query) => terms.some((term) => term.startsWith(query))],
  [700, ({ name }, query) => name.includes(query)],
  [600, ({ subtitle }, query) => subtitle.includes(query)],
  [500, ({ terms }, query) => terms.some((term) => term.includes(query))],
  [300, ({ description }, query) => description.includes(query)],
];

/** 0 without a match. */
export function scoreModuleSearch(module: ServiceModuleDefinition, text: string): number {
  const query = normalizeSearchText(text);
  // An empty query matches every module with the same score.
  if (!query) return 1;
  const texts = {
    name: normalizeSearchText(module.name),
    subtitle: normalizeSearchText(module.subtitle),
    description: normalizeSearchText(module.description),
    terms: module.searchTerms.map(normalizeSearchText),
  };
  // For a module named 'Tax Helper' without terms, 'tax' scores 900 and 'helper' 700.
  return scores.find(([, applies]) => applies(texts, query))?.[0] ?? 0;
}

/** Matching modules, best first. */
export function searchModules(
  modules: readonly ServiceModuleDefinition[],
  query: string,
): ServiceModuleDefinition[] {
  // Sorting is stable, so modules with equal scores keep the order they came in.
  return modules
    .map((module) => ({ module, score: scoreModuleSearch(module, query) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .map(({ module }) => module);
}
