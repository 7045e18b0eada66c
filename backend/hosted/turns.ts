/** Whether somebody who has this many places gets another one, while all have so many together. */
type Rule = (own: number, all: number) => boolean;

interface Waiting {
  sender: string;
  start: () => void;
}

/** Shares places among senders. Who may not have one yet waits, in order. */
export class Turns {
  private readonly taken = new Map<string, number>();
  private all = 0;
  private waiting: Waiting[] = [];

  constructor(private readonly mayStart: Rule) {}

  async take<Result>(sender: string, work: () => Promise<Result>): Promise<Result> {
    await new Promise<void>((start) => {
      this.waiting.push({ sender, start });
      this.startNext();
    });
    try {
      return await work();
    } finally {
      this.count(sender, -1);
      this.startNext();
    }
  }

  private startNext(): void {
    const index = this.waiting.findIndex(({ sender }) =>
      this.mayStart(this.taken.get(sender) ?? 0, this.all),
    );
    const [next] = index < 0 ? [] : this.waiting.splice(index, 1);
    if (!next) return;
    this.count(next.sender, 1);
    next.start();
    // One place may allow for two: with fewer taken, somebody may have a second one.
    this.startNext();
  }

  private count(sender: string, change: 1 | -1): void {
    this.all += change;
    const own = (this.taken.get(sender) ?? 0) + change;
    if (own) this.taken.set(sender, own);
    else this.taken.delete(sender);
  }
}
