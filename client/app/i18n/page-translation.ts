/**
 * Keeps a page up to date after the browser has translated it. The browser replaces text nodes by copies, so changes to
 * the original nodes would stay invisible.
 */
export function followPageTranslation(): void {
  const copies = new WeakMap<Node, ChildNode>();
  const isNewCopy = (node: Node | null): node is HTMLElement =>
    node?.nodeName === 'FONT' && node.isConnected && !takenCopies.has(node);
  const takenCopies = new WeakSet<Node>();

  const observer = new MutationObserver((records) => {
    for (const { type, target, addedNodes, removedNodes, previousSibling, nextSibling } of records) {
      if (type === 'characterData') {
        copies.get(target)?.replaceWith(target);
        continue;
      }
      for (const node of removedNodes) {
        if (!(node instanceof Text)) continue;
        if (target instanceof DocumentFragment) {
          copies.get(node)?.remove();
          continue;
        }
        const copy = !node.parentNode && [...addedNodes, previousSibling, nextSibling].find(isNewCopy);
        if (!copy) continue;
        takenCopies.add(copy);
        copies.set(node, copy);
        const outside = document.createDocumentFragment();
        outside.append(node);
        observer.observe(outside, { childList: true, characterData: true, subtree: true });
      }
    }
  });
  observer.observe(document.body, { childList: true, subtree: true });
}
