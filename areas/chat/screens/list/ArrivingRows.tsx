import { Component, type ReactNode, type RefObject } from 'react';
import { type FlatList, Platform } from 'react-native';

import { motion } from '@/ui/theme';

interface ArrivingRowsProps {
  list: RefObject<FlatList | null>;
  /** Changes whenever something comes or goes at the list's newest end. */
  newest: string;
  /** How far from that end the list still follows it. */
  followsWithin: number;
  children: ReactNode;
}

/** A row that was there before, and where it stood on the screen. */
interface ListPosition {
  row: Element;
  top: number;
}

/** Lets new messages push the others up gently. Phones do so by themselves, browsers jump. */
export class ArrivingRows extends Component<ArrivingRowsProps> {
  private scroller(): HTMLElement | undefined {
    return this.props.list.current?.getScrollableNode();
  }

  getSnapshotBeforeUpdate({ newest }: ArrivingRowsProps): ListPosition | null {
    if (Platform.OS !== 'web' || newest === this.props.newest) return null;
    // Behind the typing dots and the newest message, both of which may go.
    const row = this.scroller()?.firstElementChild?.children[2];
    return row ? { row, top: row.getBoundingClientRect().top } : null;
  }

  componentDidUpdate(_: ArrivingRowsProps, __: object, before: ListPosition | null): void {
    const scroller = this.scroller();
    // Searching replaces the rows, and nothing arrives.
    if (!scroller || !before?.row.isConnected) return;
    if (scroller.scrollTop > this.props.followsWithin) return;
    scroller.scrollTop = 0;
    if (window.matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const distance = before.row.getBoundingClientRect().top - before.top;
    // The list stands upside down.
    scroller.firstElementChild?.animate(
      [{ transform: `translateY(${distance}px)` }, { transform: 'none' }],
      { duration: motion.quick, easing: `cubic-bezier(${motion.enter.join()})` },
    );
  }

  render(): ReactNode {
    return this.props.children;
  }
}
