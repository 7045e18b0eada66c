import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { spacing } from '@/ui/theme';
import type { TransactionType } from '../../records/proof/evidence';

interface FrameProps {
  type: TransactionType;
  children: ReactNode;
}

/** Around one matter of the business. A sale has a card around all that belongs to it already. */
export function Frame({ type, children }: FrameProps) {
  const Box = type === 'market' ? View : Card;
  return <Box style={styles.frame}>{children}</Box>;
}

const styles = StyleSheet.create({ frame: { gap: spacing.snug } });
