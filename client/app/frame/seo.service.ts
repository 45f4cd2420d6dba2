/*
 * Manages the canonical link and the `noindex` tag in the document head. Setting a canonical link
 * first removes former links and `noindex` tags, so repeated calls leave one link.
 */
import { Injectable } from '@angular/core';
import { publicSiteUrl } from '@model/deployment';

@Injectable({ providedIn: 'root' })
export class SeoService {
  getCanonicalLinks(): Element[] {
    return [...document.head.querySelectorAll('[rel="canonical"]')];
  }

  getNoIndexTags(): Element[] {
    // Matches the whole attribute value: a tag with `noindex, nofollow` isn't found.
    return [...document.head.querySelectorAll('[content="noindex"]')];
  }

  removeNoIndexTags(): void {
    this.getNoIndexTags().forEach((tag) => tag.remove());
  }

  removeLinkForCanonicalURL(): void {
    this.getCanonicalLinks().forEach((link) => link.remove());
  }

  /** `path` is the path of the corresponding page on the public website. */
  addLinkForCanonicalURL(path: string): void {
    this.removeLinkForCanonicalURL();
    this.removeNoIndexTags();
    document.head.append(
      Object.assign(document.createElement('link'), { rel: 'canonical', href: publicSiteUrl(path) }),
    );
  }

  addNoIndexTag(): void {
    // Keeps repeated calls from adding a second tag.
    if (this.getNoIndexTags().length) return;
    document.head.append(
      Object.assign(document.createElement('meta'), { name: 'robots', content: 'noindex' }),
    );
  }
}
