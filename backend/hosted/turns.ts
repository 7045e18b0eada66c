interface Line {
  running: number;
  waiting: (() => void)[];
}

/** Does only so much at once for each sender. The rest waits, in order. */
export class Turns {
  private readonly lines = new Map<string, Line>();

  constructor(private readonly atOnce: number) {}

  async take<Result>(sender: string, work: () => Promise<Result>): Promise<Result> {
    const line = this.lines.get(sender) ?? { running: 0, waiting: [] };
    this.lines.set(sender, line);
    if (line.running < this.atOnce) line.running += 1;
    else await new Promise<void>((resolve) => line.waiting.push(resolve));
    try {
      return await work();
    } finally {
      const next = line.waiting.shift();
      // The next one takes over the place.
      if (next) next();
      else line.running -= 1;
      if (!line.running) this.lines.delete(sender);
    }
  }
}
