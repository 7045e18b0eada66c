/*
 * Shows a text with the names known so far and renders again as the names store changes. An effect
 * hands the text to learnNames whenever the page or the text changes. withNames runs before
 * shortIds, so it is given the ids at full length.
 */
import { type ComponentProps, useEffect } from 'react';
import { useStore } from 'zustand';

import { shortIds } from '@/base/inWords';
import { ownDirection, Text } from '@/ui/Text';
import { learnNames, peopleNames, withNames } from '../../users/names';
import { useConsole } from '../useConsole';

interface NamedTextProps extends Omit<ComponentProps<typeof Text>, 'children'> {
  children: string;
}

/** Says who people are whose ids stand in the text. */
export function NamedText({ children: text, ...style }: NamedTextProps) {
  const page = useConsole();
  const names = useStore(peopleNames(page));
  useEffect(() => learnNames(page, text), [page, text]);
  return (
    <Text style={ownDirection} {...style}>
      {shortIds(withNames(text, names))}
    </Text>
  );
}
