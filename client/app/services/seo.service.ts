import { Injectable } from '@angular/core';
import { publicSiteUrl } from '@model/deployment';

/** Tells search engines which pages to list, and under which address. */
@Injectable({ providedIn: 'root' })
export class SeoService {
  getCanonicalLinks(): Element[] {
    return [...document.head.querySelectorAll('[rel="canonical"]')];
  }

  getNoIndexTags(): Element[] {
    return [...document.head.querySelectorAll('[content="noindex"]')];
  }

  removeNoIndexTags(): void {
    this.getNoIndexTags().forEach((tag) => tag.remove());
  }

  removeLinkForCanonicalURL(): void {
    this.getCanonicalLinks().forEach((link) => link.remove());
  }

  /** The page is a view of the one with this path on the public web site. */
  addLinkForCanonicalURL(path: string): void {
    this.removeLinkForCanonicalURL();
    this.removeNoIndexTags();
    document.head.append(
      Object.assign(document.createElement('link'), { rel: 'canonical', href: publicSiteUrl(path) }),
    );
  }

  addNoIndexTag(): void {
    if (this.getNoIndexTags().length) return;
    document.head.append(
      Object.assign(document.createElement('meta'), { name: 'robots', content: 'noindex' }),
    );
  }
}
