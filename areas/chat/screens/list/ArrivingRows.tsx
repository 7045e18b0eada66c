import { Component, type ReactNode, type RefObject } from 'react';
import { type FlatList, Platform } from 'react-native';

import { motion } from '@/ui/theme';

interface ArrivingRowsProps {
  list: RefObject<FlatList | null>;
  /** Changes with each row that appears or disappears at the newest end. */
  newest: string;
  /** The list follows new messages while it is scrolled at most this far from the newest end. */
  followsWithin: number;
  children: ReactNode;
}

/** A row that stays, and its position on the screen before the change. */
interface ListPosition {
  row: Element;
  top: number;
}

/** Animates how new messages push the others up. Phones do so by themselves, browsers jump. */
export class ArrivingRows extends Component<ArrivingRowsProps> {
  /** The position before the first change that isn't on the screen yet. */
  private before: ListPosition | null = null;

  private scroller(): HTMLElement | undefined {
    return this.props.list.current?.getScrollableNode();
  }

  getSnapshotBeforeUpdate({ newest }: ArrivingRowsProps): ListPosition | null {
    if (Platform.OS !== 'web' || newest === this.props.newest || this.before) return null;
    // The first two, the typing dots and the newest message, may disappear.
    const row = this.scroller()?.firstElementChild?.children[2];
    return row ? { row, top: row.getBoundingClientRect().top } : null;
  }

  componentDidUpdate(_: ArrivingRowsProps, __: object, before: ListPosition | null): void {
    if (!before) return;
    this.before = before;
    // Browsers lay the page out before they draw it. Measuring now would have them do it twice.
    requestAnimationFrame(() => {
      this.before = null;
      this.pushUp(before);
    });
  }

  private pushUp(before: ListPosition): void {
    const scroller = this.scroller();
    // A search replaces all rows: nothing to animate.
    if (!scroller || !before.row.isConnected) return;
    if (scroller.scrollTop > this.props.followsWithin) return;
    scroller.scrollTop = 0;
    if (window.matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const distance = before.row.getBoundingClientRect().top - before.top;
    // The list is inverted.
    scroller.firstElementChild?.animate(
      [{ transform: `translateY(${distance}px)` }, { transform: 'none' }],
      { duration: motion.quick, easing: `cubic-bezier(${motion.enter.join()})` },
    );
  }

  render(): ReactNode {
    return this.props.children;
  }
}
