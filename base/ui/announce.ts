// Says something to those who listen, and shows nothing.

const HEARD_MS = 1000; // then it would only stand in the way of whoever reads the page

let region: HTMLElement | undefined;

export function announce(text: string): void {
  if (!region?.isConnected) {
    region = document.createElement('div');
    region.className = 'ui-unseen';
    region.role = 'status';
    document.body.append(region);
  }
  const words = document.createElement('p');
  words.textContent = text;
  // A region that has just come is not listened to yet.
  setTimeout(() => region?.append(words), 100);
  setTimeout(() => words.remove(), 100 + HEARD_MS);
}
