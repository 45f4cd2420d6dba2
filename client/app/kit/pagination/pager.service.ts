import { Injectable } from '@angular/core';

export interface Pager {
  totalItems: number;
  currentPage: number;
  pageSize: number;
  totalPages: number;
  /** The first and the last page link shown. */
  startPage: number;
  endPage: number;
  /** The first and the last item of the current page, counted from 0. */
  startIndex: number;
  endIndex: number;
  /** The page links shown. */
  pages: number[];
}

const MAX_LINKS = 10;
/** How many links stand before the current page in the middle of a long list. */
const LINKS_BEFORE = 5;

/** Says which page links a list shows, and which of its items stand on the current page. */
@Injectable({ providedIn: 'root' })
export class PagerService {
  getPager(totalItems: number, currentPage = 1, pageSize = 10): Pager {
    const totalPages = Math.ceil(totalItems / pageSize);
    const lastStart = Math.max(totalPages - MAX_LINKS + 1, 1);
    const startPage = Math.min(Math.max(currentPage - LINKS_BEFORE, 1), lastStart);
    const endPage = Math.min(startPage + MAX_LINKS - 1, totalPages);
    const startIndex = (currentPage - 1) * pageSize;
    return {
      totalItems,
      currentPage,
      pageSize,
      totalPages,
      startPage,
      endPage,
      startIndex,
      endIndex: Math.min(startIndex + pageSize, totalItems) - 1,
      pages: Array.from({ length: endPage - startPage + 1 }, (_, at) => startPage + at),
    };
  }
}
