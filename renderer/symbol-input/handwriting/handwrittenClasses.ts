// Written by scripts/handwriting/train.mjs together with the weights: a row for each answer of the
// network, with the LaTeX names that the drawing may mean.
export const handwrittenClasses: readonly string[] = String.raw`
\alpha
\beta
\gamma
\delta
\epsilon
\varepsilon
\zeta
\eta
\theta
\vartheta
\iota
\kappa
\lambda
\mu
\nu
\xi
\pi
\varpi
\rho
\varrho
\sigma
\varsigma
\tau
\upsilon
\varphi
\chi
\psi \Psi
\omega
\Gamma \ulcorner
\Delta \triangle
\wedge \Lambda \bigwedge
\Xi
\prod \Pi
\coprod \amalg
\sum \Sigma
\Upsilon
\Omega
\phi \Phi
\Theta
\times
\div
\cdot
\circ \bigcirc \mdlgwhtcircle
\oplus \bigoplus
\ominus
\otimes \bigotimes
\oslash
\odot \bigodot \astrosun
\circledcirc
\circledast
\circledequal
\square \ballotbox
\boxplus
\boxminus
\boxtimes \ballotboxcross
\boxdot
\dotplus
\pm
\mp
\ast
\bullet
\star \bigstar \bigwhitestar
\diamond \Diamond \lozenge \diamondsuit
\setminus \backslash \diagdown
\cap \bigcap
\cup \bigcup
\uplus \biguplus
\sqcap \bigsqcap
\sqcup \bigsqcup
\vee \bigvee
\veebar
\barwedge
\curlywedge
\curlyvee
\Cap
\Cup
\dagger
\ddagger
\wr
\ltimes
\rtimes
\bowtie \Join
\intercal
\triangleright \vartriangleright
\triangleleft \vartriangleleft
\nabla \bigtriangledown \triangledown
\leq \leqslant
\geq \geqslant
\leqq
\geqq
\lesssim
\gtrsim
\lessapprox
\gtrapprox
\lessdot
\gtrdot
\prec
\succ
\preceq \preccurlyeq
\succeq \succcurlyeq
\precsim
\succsim
\subset
\supset
\subseteq
\supseteq
\subseteqq
\supseteqq
\subsetneq \subsetneqq
\supsetneq \supsetneqq
\sqsubset
\sqsupset
\sqsubseteq
\sqsupseteq
\in
\ni
\notin
\not\ni
\nless
\ngtr
\nleq
\ngeq
\nprec
\nsucc
\not\subset
\not\supset
\nsubseteq
\nsupseteq
\lneq \lneqq
\gneq \gneqq
\trianglelefteq
\trianglerighteq
\ntriangleleft
\ntriangleright
\nvdash
\nvDash
\lessgtr
\gtrless
\lesseqgtr
\gtreqless
\coloneqq
\eqqcolon
\equiv
\neq
\not\equiv
\sim
\backsim
\nsim
\simeq
\eqsim
\cong
\ncong
\approx
\not\approx
\approxeq
\approxident
\doteq
\doteqdot
\fallingdotseq
\risingdotseq
\triangleq
\circeq
\wedgeq
\questeq
\dblcolon
\therefore
\because
\multimap
\langle
\rangle
\ll
\gg
\lll
\ggg
\Subset
\Supset
\vdash
\dashv
\vDash \models
\Vdash
\Vvdash
\lfloor
\rfloor
\lceil
\rceil
\urcorner
\llcorner \rightangle
\lrcorner
\llbracket
\rrbracket
\{
\}
\lAngle
\rAngle
\lgroup
\rgroup
\asymp
\bumpeq
\propto
\vert \mid
\Vert \parallel
\nmid
\nparallel
\bot \perp
\top
\frown
\smile
\pitchfork
\between
\rightarrow \longrightarrow
\leftarrow \longleftarrow
\uparrow
\downarrow
\searrow
\swarrow
\nearrow
\nwarrow
\leftrightarrow \longleftrightarrow
\updownarrow
\Rightarrow \Longrightarrow
\Leftarrow \Longleftarrow
\Uparrow
\Downarrow
\Searrow
\Swarrow
\Nearrow
\Nwarrow
\Leftrightarrow \Longleftrightarrow
\Updownarrow
\nrightarrow
\nleftarrow
\nRightarrow
\nLeftarrow
\Rrightarrow
\Lleftarrow
\upuparrows
\downdownarrows
\mapsto \longmapsto
\mapsfrom \longmapsfrom
\hookrightarrow
\hookleftarrow
\rightharpoonup
\leftharpoonup
\rightharpoondown
\leftharpoondown
\twoheadrightarrow
\twoheadleftarrow
\rightarrowtail
\leftarrowtail
\rightrightarrows
\leftleftarrows
\rightleftarrows
\leftrightarrows
\rightleftharpoons
\leftrightharpoons
\looparrowright
\looparrowleft
\curvearrowright
\curvearrowleft
\circlearrowright
\circlearrowleft
\leadsto \rightwavearrow
\leftsquigarrow \leftwavearrow
\Rsh
\Lsh
\upharpoonright
\upharpoonleft
\downharpoonright
\downharpoonleft
\rightarrowbar
\barleftarrow
\updownarrows
\carriagereturn
\lightning
\oint
\oiint
\infty
\emptyset \diameter
\ldots \cdots
\vdots
\ddots
\iddots
\clubsuit
\%
\copyright
\venus
\mars
\mercury
\earth
\int
\iint
\iiint
\partial
\forall
\exists
\nexists
\hbar
\ell
\wp
\Re
\Im
\aleph
\beth
\gimel
\eth
\mho
\complement
\neg
\angle
\measuredangle
\sphericalangle
\surd \sqrt
\parallelogram
\hrectangle
\spadesuit
\heartsuit
\flat
\natural
\sharp \#
\checkmark
\ballotx
\&
\S
\P
\pounds
\text{\texteuro}
\yen
\text{\ss}
\jupiter
\saturn
\earthground
\blacksquare
\mathbb{A}
\mathbb{B}
\mathbb{C}
\mathbb{D}
\mathbb{E}
\mathbb{F}
\mathbb{G}
\mathbb{H}
\mathbb{I}
\mathbb{J}
\mathbb{K}
\mathbb{L}
\mathbb{M}
\mathbb{N}
\mathbb{O}
\mathbb{P}
\mathbb{Q}
\mathbb{R}
\mathbb{S}
\mathbb{T}
\mathbb{U}
\mathbb{V}
\mathbb{W}
\mathbb{X}
\mathbb{Y}
\mathbb{Z}
\mathbb{1}
\mathcal{A}
\mathcal{B}
\mathcal{C}
\mathcal{D}
\mathcal{E}
\mathcal{F}
\mathcal{G}
\mathcal{H}
\mathcal{I}
\mathcal{J}
\mathcal{K}
\mathcal{L}
\mathcal{M}
\mathcal{N}
\mathcal{O}
\mathcal{P}
\mathcal{Q}
\mathcal{R}
\mathcal{S}
\mathcal{T}
\mathcal{U}
\mathcal{V}
\mathcal{W}
\mathcal{X}
\mathcal{Y}
\mathcal{Z}
`
  .trim()
  .split("\n");
