import { useEffect, useState } from 'react';

import { loadFont } from '@/platform/fonts/loadFont';
import { fontNameOf } from '../../document/fonts';
import type { OrvantaRichNode } from '../../document/records';

const loaded = new Set<string>();

function namesIn(nodes: readonly OrvantaRichNode[], names = new Set<string>()): Set<string> {
  for (const { marks = [], content = [] } of nodes) {
    for (const mark of marks) {
      const name = mark.type === 'font_family' && fontNameOf.get(mark.attrs.fontId);
      if (name) names.add(name);
    }
    namesIn(content, names);
  }
  return names;
}

/** The fonts of a document that are there. Others come when they are first needed. */
export function useFonts(nodes: readonly OrvantaRichNode[]): ReadonlySet<string> {
  const [fonts, setFonts] = useState<ReadonlySet<string>>(() => new Set(loaded));
  useEffect(() => {
    const missing = [...namesIn(nodes)].filter((name) => !loaded.has(name));
    if (!missing.length) return;
    let isCurrent = true;
    const loading = missing.map(async (name) => {
      await loadFont(name, name.toLowerCase().replaceAll(' ', '-'));
      loaded.add(name);
    });
    // Without its font a text is drawn in the usual one.
    void Promise.allSettled(loading).then(() => isCurrent && setFonts(new Set(loaded)));
    return () => {
      isCurrent = false;
    };
  }, [nodes]);
  return fonts;
}
