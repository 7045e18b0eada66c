interface Title {
  title: string;
  order: number;
}

const titles = new Set<Title>();

function show(): void {
  const [innermost] = [...titles].sort((one, other) => other.order - one.order);
  document.title = innermost ? `${innermost.title} · Orvanta` : 'Orvanta';
}

/**
 * Names the page in the browser's tab and history, until the returned function is called. The highest order
 * shows, whichever came last.
 */
export function showPageTitle(title: string, order: number): () => void {
  const shown = { title, order };
  titles.add(shown);
  show();
  return () => {
    titles.delete(shown);
    show();
  };
}
