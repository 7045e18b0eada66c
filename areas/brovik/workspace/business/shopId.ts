const shopId = /^(SHOP-[A-Z\d]{3}-)(\d{4})$/;

interface Owner {
  id: string;
  name: string;
}

/** Of several words their first letters, of a single one its beginning. */
function initialsOf(name: string): string {
  const words = name
    .trim()
    .replace(/[^a-z\d ]/gi, ' ')
    .split(/\s+/)
    .filter(Boolean);
  const letters = words.length > 1 ? words.map(([first]) => first).join('') : (words[0] ?? 'ORV');
  return letters.toUpperCase().slice(0, 3).padEnd(3, 'X');
}

/** The same on every phone of the person. */
function digitsOf(id: string): string {
  const sum = [...id].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  return String(sum).slice(-4).padStart(4, '7');
}

/** The id by which clients find the business. One that it has already stays, whatever its name becomes. */
export function ensureStableShopId(stored: string, businessName: string, owner: Owner): string {
  const current = stored.trim().toUpperCase();
  if (shopId.test(current)) return current;
  const digits = current.replace(/\D/g, '');
  const number = digits.length >= 4 ? digits.slice(-4) : digitsOf(owner.id);
  return `SHOP-${initialsOf(businessName || owner.name || 'Orvanta')}-${number}`;
}

/** For an id that another business has. */
export const nextShopId = (taken: string): string =>
  taken.replace(shopId, (_, start: string, number: string) => {
    const next = (Number(number) + 1) % 10_000;
    return start + String(next).padStart(4, '0');
  });
