import type { ReactNode } from 'react';
import { View } from 'react-native';

import { Text } from '@/ui/Text';

interface SectionProps {
  title: string;
  note: string;
  children: ReactNode;
}

/** A part of a page, under a heading that explains it. */
export const Section = ({ title, note, children }: SectionProps) => (
  <>
    <View>
      <Text variant="heading">{title}</Text>
      <Text variant="note" color="mutedText">
        {note}
      </Text>
    </View>
    {children}
  </>
);
