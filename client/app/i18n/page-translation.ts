/**
 * Keeps a page up to date after the browser has translated it. The browser replaces text nodes by copies, so changes to
 * the original nodes would stay invisible.
 */
export function followPageTranslation(): void {
  const copies = new WeakMap<Node, ChildNode>();
  const isNewCopy = (node: Node | null): node is HTMLElement =>
    node?.nodeName === 'FONT' && node.isConnected && !takenCopies.has(node);
  const takenCopies = new WeakSet<Node>();
  const changedTexts = new WeakSet<Node>();
  const observed = { childList: true, characterData: true, characterDataOldValue: true, subtree: true };

  const observer = new MutationObserver((records) => {
    for (const record of records) {
      const { type, target, oldValue, addedNodes, removedNodes, previousSibling, nextSibling } = record;
      if (type === 'characterData') {
        // Angular creates each text empty, and fills it afterwards.
        if (oldValue) changedTexts.add(target);
        copies.get(target)?.replaceWith(target);
        continue;
      }
      for (const node of removedNodes) {
        if (!(node instanceof Text)) continue;
        if (target instanceof DocumentFragment) {
          // The browser may translate a text again after it was moved here: put the text back.
          if (addedNodes.length) target.append(node);
          else copies.get(node)?.remove();
          continue;
        }
        const copy = !node.parentNode && [...addedNodes, previousSibling, nextSibling].find(isNewCopy);
        if (!copy) continue;
        takenCopies.add(copy);
        copies.set(node, copy);
        const outside = document.createDocumentFragment();
        outside.append(node);
        observer.observe(outside, observed);
        // The text may have changed while the browser was translating it: let the browser translate it again.
        if (changedTexts.delete(node)) setTimeout(() => copy.replaceWith(node), 1000);
      }
    }
  });
  observer.observe(document.body, observed);
}
