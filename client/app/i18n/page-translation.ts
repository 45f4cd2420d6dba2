/**
 * Browsers that translate a page put a copy of their own in the place of each text. The text itself is left outside,
 * where people wouldn't see how it changes or goes. So a changed text comes back into the page, for the browser to
 * translate anew, and the copy of a removed one goes too.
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
