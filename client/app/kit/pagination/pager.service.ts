/*
 * Computes which page links to show and which items, counted from 0, belong to the current page.
 */
import { Injectable } from '@angular/core';

export interface Pager {
  totalItems: number;
  currentPage: number;
  pageSize: number;
  totalPages: number;
  startPage: number;
  endPage: number;
  startIndex: number;
  endIndex: number;
  pages: number[];
}

const MAX_LINKS = 10;
const LINKS_BEFORE_CURRENT = 5;

@Injectable({ providedIn: 'root' })
export class PagerService {
  getPager(totalItems: number, currentPage = 1, pageSize = 10): Pager {
    const totalPages = Math.ceil(totalItems / pageSize);
    // Keeps ten links near the end: of 30 pages, the links start at 21 at the latest, so page 26
    // shows 21 to 30.
    const lastStart = Math.max(totalPages - MAX_LINKS + 1, 1);
    const startPage = Math.min(Math.max(currentPage - LINKS_BEFORE_CURRENT, 1), lastStart);
    const endPage = Math.min(startPage + MAX_LINKS - 1, totalPages);
    // The page number isn't limited: page 40 gives 390 even for 300 items.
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
